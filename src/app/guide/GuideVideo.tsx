import { Pause, Play, RotateCcw, Scaling, Volume2, VolumeX } from 'lucide-react'
import { useState } from 'react'
import { guideVideos } from '@/core/settings'
import { readStored, writeStored } from '@/platform/deviceStore'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { MatrixRain } from './MatrixRain'
import type { PanelSize } from './panelPlace'
import { startVideo } from './playStep'
import { type GuideTour, guideTransitionMs } from './useGuideTour'

const REWIND_SEC = 5
const mutedKey = 'kelvo-hologram-muted'

const sizeNames = {
  auto: 'sek.KelvoGuideOverlay.dopasowanyDoEkranu',
  small: 'sek.KelvoGuideOverlay.maly',
  normal: 'sek.KelvoGuideOverlay.sredni',
  large: 'sek.KelvoGuideOverlay.duzy',
}

interface Props {
  tour: GuideTour
  size: PanelSize
  onResize: () => void
}

function rewind(video: HTMLVideoElement) {
  video.currentTime = Math.max(0, video.currentTime - REWIND_SEC)
}

/** The presenter and his controls. Takes no room while the step's video is missing. */
export function GuideVideo({ tour: { step, phase, video, waiting, setVideo }, size, onResize }: Props) {
  const { t } = useText()
  const [isMuted, setIsMuted] = useState(() => readStored(mutedKey) === '1')
  const [isPaused, setIsPaused] = useState(true)
  if (!guideVideos.includes(step.file)) return null

  const isChanging = phase === 'in' || phase === 'out'

  function togglePlay() {
    if (video?.paused && phase === 'idle') startVideo(video)
    else video?.pause()
  }

  function toggleVoice() {
    setIsMuted(!isMuted)
    writeStored(mutedKey, isMuted ? '0' : '1')
  }

  return (
    <div hidden={!video}>
      <div
        className={classes(
          'dark relative overflow-hidden bg-canvas text-text',
          step.mode === 'warsztat' ? 'aspect-video max-h-[55dvh] w-full' : 'aspect-square',
        )}
      >
        <video
          key={step.file}
          src={`/hologram/${step.file}`}
          preload="auto"
          playsInline
          muted={isMuted}
          style={{ transitionDuration: `${guideTransitionMs}ms` }}
          className={classes(
            'size-full cursor-pointer object-contain transition',
            isChanging && 'scale-97 opacity-8 brightness-150 grayscale',
          )}
          onLoadedMetadata={({ currentTarget }) => setVideo(currentTarget)}
          onError={() => setVideo(null)}
          onPlay={() => setIsPaused(false)}
          onPause={() => setIsPaused(true)}
          onClick={togglePlay}
        />
        <div className="pointer-events-none absolute inset-0 animate-scan border-t border-accent/50" />
        {video && isChanging && <MatrixRain intensity={phase === 'in' ? 1 : 0.7} />}
        {isPaused && phase === 'idle' && !waiting && (
          <Play size={40} className="pointer-events-none absolute inset-0 m-auto fill-current" />
        )}
        {video && waiting && (
          <div className="absolute inset-0 flex flex-col items-center justify-center gap-3 bg-veil p-4 text-center">
            {waiting.hint && <p className="font-medium">{t(waiting.hint)}</p>}
            <Button onClick={waiting.skip}>{t('guide.next')}</Button>
          </div>
        )}
      </div>
      <div className="flex justify-center gap-1 border-b py-1">
        <IconButton
          icon={RotateCcw}
          label={t('sek.KelvoGuideOverlay.cofnijS', { REWIND_SEC })}
          onClick={() => video && rewind(video)}
        />
        <IconButton
          icon={isPaused ? Play : Pause}
          label={t(isPaused ? 'sek.KelvoGuideOverlay.odtworz' : 'sek.KelvoGuideOverlay.stopklatka')}
          onClick={togglePlay}
        />
        <IconButton
          icon={isMuted ? VolumeX : Volume2}
          label={t(isMuted ? 'sek.KelvoGuideOverlay.wlaczGlos' : 'sek.KelvoGuideOverlay.wyciszGlosNapisyZostaja')}
          onClick={toggleVoice}
        />
        <IconButton
          icon={Scaling}
          label={t('sek.KelvoGuideOverlay.rozmiarOknaKliknijZebyZmienic', { p0: t(sizeNames[size]) })}
          onClick={onResize}
        />
      </div>
    </div>
  )
}
