// What tells of somebody's health in the other languages in which people dictate. The Polish words stand in `aiText`.

interface HealthWords {
  /** The same words tell of pipes, doors and cars: they count beside a part of the body alone. */
  injured: string
  body: string
  ill: string
}

/** Beginnings of words, each separated by a comma; ">" ends a word. */
const wordsByLanguage: Record<string, HealthWords> = {
  en: {
    injured:
      'broken?>, fractur, sprain, dislocat, twisted, tore>, torn>, burnt?>, burned, injur, hurt>, bruis, crushed',
    body:
      'legs?>, arms?>, hands?>(?! (side|drive|car|door|window|mirror|wing|light|lamp|wheel)), foot>, feet>, ankle, knee, ' +
      'shoulder, elbow, wrist, fingers?>, thumb, toes?>, hips?>, ribs?>, spine, neck>, skull, jaw>, nose>, tooth>, ' +
      'teeth>, bones?>, pelvis, collarbone, tendon, ligament',
    ill:
      'hospital, cancer, diabet, heart attack, (had|has|suffered|after) a stroke>, chemotherap, concuss, epilep, pregnan, ' +
      'depression>, tumou?r, surgery>, whiplash, fractured?>, (is|was|fell|seriously) ill>, intensive care, ' +
      '(broke|hurt|injured) (his|her|my) back>(?! (door|window|seat|light))',
  },
  de: {
    injured:
      'gebrochen, brach>, bricht>, verstaucht, verrenkt, verletzt, ausgekugelt, gerissen, verbrannt, verbrüht, gequetscht, ' +
      'geprellt, gezerrt, amputiert',
    body:
      'bein(e|en|s)?>, arm(e|en|s)?>, hand>, hände>, fu(ß|ss)>, füße>, knie>, knöchel, schulter, ell(en)?bogen, ' +
      '(hand|fu(ß|ss)|sprung)gelenk, finger, daumen, zeh(en?)?>, hüfte, rippen?>, wirbel(säule)?>, rücken>, schädel, ' +
      '(ober|unter)(kiefer|arm|schenkel), nase>, zahn>, zähne>, knochen, becken>, (schlüssel|schien)bein, sehne, ' +
      'kreuzband, bänder>, genick',
    ill:
      'krankenhaus, spital, krank(e|en|er)?>, erkrankt, (brust|lungen|darm|haut)?krebs>, diabet, zuckerkrank, herzinfarkt, ' +
      'schlaganfall, hirnblutung, gehirnerschütterung, epilep, schwanger, depression, depressiv, bandscheibe, notaufnahme, ' +
      'operiert>, fraktur, im gips>, ' +
      '(arm|bein|knochen|rippen|schädel|nasen|hüft|becken|knöchel|wirbel|schenkelhals|handgelenks?|schlüsselbein)br(u|ü)ch',
  },
  nl: {
    injured:
      'gebroken, brak>, breekt>, verstuikt, ontwricht, gekneusd, verbrand, gescheurd, gewond, bezeerd, verdraaid, ' +
      'geamputeerd',
    body:
      'been>, benen>, arm(en)?>, hand(en)?>, voet(en)?>, knie, schouder, elleboog, pols>, vinger, duim>, teen>, tenen>, ' +
      '(zijn|haar|mijn|de|linker|rechter) ?enkel>, heup, rib(ben)?>, rug>, wervel, schedel, kaak>, neus>, tand(en)?>, ' +
      'bekken>, sleutelbeen, nek>',
    ill:
      'ziek>, ziekenhuis, (borst|long|darm|huid)?kanker, diabet, hartaanval, hartinfarct, beroerte, hersenbloeding, ' +
      'hersenschudding, chemotherap, epilep, zwanger, depressie, geopereerd, in het gips>, ' +
      '(been|arm|bot|heup|pols|enkel|rib)breuk',
  },
  fr: {
    injured:
      'cass(é|ée|és|ées|e|er|a)>, fractur, foul(é|ure), tordu, lux(é|ation), brûl, déchir, bless, amput, écras(é|ée)>',
    body:
      'jambe, bras>, mains?>, pieds?>, genou, épaule, coudes?>, poignets?>, doigt, pouce>, orteil, hanche, côtes?>, dos>, ' +
      'crâne, mâchoire, nez>, dents?>, os>, cheville, clavicule, tibia, fémur, vertèbre, tendon, ligament',
    ill:
      'hôpita, hospitalis, cancer, diabèt, diabét, crise cardiaque, infarctus, AVC>, chimiothérap, commotion, épilep, ' +
      '(est|femme|tombée) enceinte>, en dépression>, tumeur, (été|est|sera) opérée?>, entorse, malades?>, dans le plâtre>',
  },
  ro: {
    injured: 'rupt(ă|e)?>, fractur, luxat, scrântit, ars(ă|e)?>, arsuri, rănit, strivit, zdrobit',
    body:
      'picior, braț, mân(a|ă)>, deget, genunchi, umăr, cot(ul)?>, încheietur, glezn, șold, coast(a|ă|e)>, craniu, ' +
      'nas(ul)?>, dinte, os(ul)?>, clavicul, coloana vertebral, spate(le)?>, tendon, ligament',
    ill:
      'spital, cancer, diabet, infarct, accident vascular, chimioterap, comoție, epileps, gravidă, însărcinată>(?! cu>), ' +
      'depresie, tumoare, fost operată?>, în ghips>, bolnav, fractur(a|ă|i)>, entors',
  },
  // Czech and Slovak
  cs: {
    injured:
      'zlom(il|en), zláma, vymkn, vyk(loub|ĺb), podvrt, popál(il|en), spál(il|en), natrh, přetrh, pretrh, zran(il|en), ' +
      'zraněn, pohmožd, pomliažd',
    body:
      'noh(a|u|y|ou)>, ruk(a|u|y|ou)>, ruce>, prst, kolen(o|a|em|om)>, ramen(o|a|em|om)>, loket>, lokt, lak(e|)ť, ' +
      'záp(ě|ä)st, kotník, člen(o|)k, kyč(e|)l, bedr, žebr(o|a)>, rebr(o|á)>, páteř, chrbtic, obrat(el|l), stav(e|)c, ' +
      'lebk, čeli?st, čeľusť, nos>, zub(y)?>, kos(t|ť|ti)>, p(á|a)nv, klíční, kľúčn, šlach, šľach, vaz(y)?>, väz(y)?>',
    ill:
      'nemocn, zlomenin, rakovin, cukrovk, infarkt, m(r|ŕ)tvic, chemoterap, otřes(em|u)? mozku, otras(om|u)? mozgu, ' +
      'epileps, t(ě|e)hotn, depres(e|i|í|ia|iu|iou)>, nádor, operov(a|á)n, v s(ádř|adr)e>',
  },
  hu: {
    injured:
      'eltör, törött, törte?>, megránd, kificam, megég, leforráz, elszakad, elszakít, megsér, összezúz, amputál, megreped',
    body:
      'láb(a|á|át|am|amat|ad)?>, kar(ja|ját|om|omat)>, kez(e|é|ét|em|emet)>, kéz>, ujj(a|át|am|amat)?>, térd, ' +
      'váll(a|át|am|amat)>, könyök, csukló(ja|ját|m|mat)?>, bok(a|á), csípő, bord(a|á), gerinc(e|ét|em|oszlop), kopony, ' +
      'állkap, orr(a|át|om|omat)>, fog(a|át|am|amat)>, csont, kulcscsont, (síp|comb)csont, nyak(a|át)>',
    ill:
      'kórház, rák(ja|os|ot|kal|ban)>, cukorbeteg, infarktus, szívinfarktus, sztrók, agyvérzés, agyrázkódás, kemoterápi, ' +
      'epileps, várandós, terhes(ség)?>, depresszió, daganat, műtét, megműt, beteg>, gipszben>, (csont|láb|kar)tör',
  },
  bg: {
    injured: 'счуп, навех, изкълч, изгор, опар, скъса, разкъса, пукнат, нарани, наранен, контуз, натърт, премаза',
    body:
      'крак, ръка(та)?>, ръце(те)?>, пръст, колян, рамо(то)?>, лак(ът|ът(я|а)|ътя)>, китка(та)?>, глезен, ребр, гръбнак, ' +
      'гръбнач, череп, челюст, нос(а|ът)?>, зъб(а|и)?>, кост(та|и|ите)?>, ключиц, бедр, сухожили',
    ill:
      'болниц, болен>, болна>, рак(а|ът)?>, диабет, инфаркт, инсулт, химиотерап, сътресение на мозъка, мозъчно сътресение, ' +
      'епилепс, бременн, депреси, тумор, операци, опериран, фрактур, гипсиран, ампут',
  },
  el: {
    injured:
      'έσπασ, σπασμέν, σπάσ, στραμπούλ, στραμπουλ, εξάρθρ, έκαψ, κάηκ, καμέν, χτύπησ, τραυμάτισ, τραυματ, ρήξη>, συνέθλιψ',
    body:
      'πόδι, ποδι, χέρι, χερι, δάχτυλ, δάκτυλ, γόνατ, ώμο, αγκώνα, καρπό, αστράγαλ, γοφό, ισχίο, πλευρό>, σπόνδυλ, ' +
      'σπονδυλ, κρανίο, σαγόνι, μύτη>, δόντι, οστό>, οστά>, κόκαλ, κλείδα>, τένοντ, πλάτη>, αυχένα',
    ill:
      'νοσοκομεί, κάταγμα, κατάγμα, καρκίν, διαβήτ, διαβητ, έμφραγμα, εγκεφαλικό>, χημειοθεραπ, διάσεισ, επιληψ, έγκυο, ' +
      'εγκυμοσύν, κατάθλιψ, χειρουργ, εγχείρησ, άρρωστ, διάστρεμμα, έγκαυμα, εγκαύμα, ακρωτηρ, στον? γύψο>',
  },
  es: {
    injured:
      'romp(ió|ieron|e|í)>, rot(o|a|os|as)>, fractur, torci, dislocad, quem(ó|ad), desgarr, lesion, herid, aplast, lastim',
    body:
      'pierna, brazo, manos?>, pies?>, rodilla, hombro, codos?>(?! del? ), muñeca, dedo, tobillo, cadera, costilla, ' +
      'cráneo, mandíbula, nariz>, diente, huesos?>, clavícula, columna vertebral, espalda>, cuello>, tendón, ligamento, ' +
      'tibia, fémur, pelvis',
    ill:
      'hospital, cáncer, diabet, diabét, infarto, ictus>, derrame cerebral, quimioterap, conmoción cerebral, epileps, ' +
      'epilépt, embarazada, con depresión>, tumor, (fue|sido|están?) operad(o|a)>, escayola, enferm(o|a)>, fracturas?>, ' +
      'esguince',
  },
  it: {
    injured:
      'rott(o|a|e|i)>, rompe>, ruppe>, frattur, distor, slogat, lussat, bruciat, ustion, strappat, ferit(o|a|e|i)>, ' +
      'schiacciat, contus',
    body:
      'gamb(a|e)>, bracci(o|a)>, man(o|i)>, pied(e|i)>, ginocchi, spall(a|e)>, gomit(o|i)>(?! del ), pols(o|i)>, ' +
      'dit(o|a)>, caviglia, anca>, costol(a|e)>, cranio, mandibola, naso>, dent(e|i)>, oss(o|a)>, clavicola, bacino>, ' +
      'schiena, collo>, tendin, legament, femore, tibia, vertebr',
    ill:
      'ospedal, cancro>, diabet, infarto, ictus>, chemioterap, commozione cerebrale, epiless, epilett, incinta>, ' +
      '(in|di) depressione>, tumor(e|i)>, stat(o|a) operat(o|a)>, ingessat, malat(o|a)>, frattura>',
  },
  tr: {
    injured: 'kır(dı|ıldı|ık|ığı|mış|ılmış), burk, yan(dı|mış|ık)>, yaktı, yaralan, incit, incin, ezil, yırtıl, kopt',
    body:
      'baca(k|ğ)(ı|ını|ım|ımı)?>, kol(unu|um|umu)>, el(i|ini|im|imi)>, aya(k|ğ), diz(i|ini|im|imi)>, ' +
      'om(u|)z, bile(k|ğ)(i|ini|im|imi)?>, parma(k|ğ), kalça, kaburga, omurga, kafatas, çene, burn(u|unu)>, diş(i|ini)>, ' +
      'kemi(k|ğ), boyn(u|unu)>',
    ill:
      'hastane, hastalandı, kanser, diyabet, şeker hasta, kalp krizi, felç, kemoterapi, beyin sarsıntı, epileps, hamile, ' +
      'depresyon, tümör, ameliyat, alçıda>, alçıya al',
  },
}

/** One edge for all of them: a browser takes long to read each. */
function anyOf(words: string): string {
  const whole = words.split(', ').filter((word) => word.endsWith('>'))
  const begun = words.split(', ').filter((word) => !word.endsWith('>'))
  return `<((${begun.join('|')})…|(${whole.map((word) => word.slice(0, -1)).join('|')})>)`
}

const near = '( [^ .,;:!?]+){0,3} '

/** In the signs of `aiText`. */
export const healthPatterns = Object.values(wordsByLanguage).map(({ injured, body, ill }) =>
  [anyOf(ill), anyOf(injured) + near + anyOf(body), anyOf(body) + near + anyOf(injured)].join('|'),
)
