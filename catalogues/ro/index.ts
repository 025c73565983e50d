/**
 * Loads every JSON file below this folder eagerly, keyed by path.
 */
export default import.meta.glob<Record<string, string>>('./**/*.json', { eager: true, import: 'default' })
