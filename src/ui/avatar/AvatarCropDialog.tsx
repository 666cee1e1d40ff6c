/*
 * Lets the user frame a picked image inside a circle and hands back a square avatar file. The file
 * loads into an image element, the drag gesture and the slider both change the crop through
 * `move`, and saving draws that crop onto a canvas. The preview and the canvas both rely on
 * `placePicture`, so the picture lies in the saved square as it does under the circle.
 */
import { useEffect, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Slider } from '../controls/Slider.tsx';
import { useAction } from '../controls/useAction.ts';
import { FormButtons } from '../dialogs/FormButtons.tsx';
import { SheetDialog } from '../dialogs/SheetDialog.tsx';
import { AVATAR_CROP_SIZE, AVATAR_OUTPUT_SIZE, type Crop, clampCrop, MAX_ZOOM, placePicture } from './cropGeometry.ts';
import { useCropGesture } from './useCropGesture.ts';

interface AvatarCropDialogProps {
  file: File;
  onCancel: () => void;
  onDone: (avatar: File) => void;
}

/** Mounted for one picked file. */
export function AvatarCropDialog({ file, onCancel, onDone }: AvatarCropDialogProps) {
  const { tx } = useLanguage();
  const saving = useAction();
  const [picture, setPicture] = useState<HTMLImageElement>();
  // Set by a file that won't load as well as by a failed save. Nothing sets it back, so the dialog
  // then stays locked but for cancelling.
  const [hasFailed, setHasFailed] = useState(false);
  const [crop, setCrop] = useState<Crop>({ x: 0, y: 0, zoom: 1 });
  const isReady = picture && !hasFailed && !saving.isBusy;
  // While loading, after a failure and during a save this does nothing, so the crop being encoded
  // stays the one on the screen.
  const move = (wanted: Crop) => isReady && setCrop(clampCrop(picture, wanted));
  const gesture = useCropGesture(crop, move);

  useEffect(() => {
    const image = new Image();
    // The picture enters the state only once loaded: before that its width and height are 0, and
    // `placePicture` divides by the shorter side.
    image.onload = () => setPicture(image);
    image.onerror = () => setHasFailed(true);
    image.src = URL.createObjectURL(file);
    return () => {
      // The handlers go first, so that a late load or error of the old file can't reach the state
      // after its URL is revoked.
      image.onload = image.onerror = null;
      URL.revokeObjectURL(image.src);
    };
  }, [file]);

  const save = () =>
    saving.run(
      () => setHasFailed(true),
      async () => onDone(await drawAvatar(picture!, crop, file.type)),
    );

  return (
    <SheetDialog
      open
      title={tx('Фото профиля')}
      onClose={() => saving.isBusy || onCancel()}
      footer={
        <FormButtons
          label={saving.isBusy ? '…' : tx('Сохранить фото')}
          canSubmit={Boolean(isReady)}
          busy={saving.isBusy}
          onSubmit={save}
          onCancel={onCancel}
        />
      }
    >
      <div className="flex flex-col gap-3">
        <p className="text-muted">{tx('Передвиньте фото и настройте масштаб.')}</p>
        <div
          {...gesture}
          data-crop-circle
          style={{ width: AVATAR_CROP_SIZE, height: AVATAR_CROP_SIZE }}
          className="relative mx-auto cursor-grab touch-none select-none overflow-hidden rounded-full bg-sunken"
        >
          {picture && (
            <img
              src={picture.src}
              alt=""
              style={placePicture(picture, crop)}
              className="pointer-events-none absolute max-w-none"
            />
          )}
        </div>
        <Slider
          label={tx('Масштаб')}
          value={crop.zoom}
          min={1}
          max={MAX_ZOOM}
          step={0.02}
          disabled={!isReady}
          onChange={(zoom) => move({ ...crop, zoom })}
        />
        {hasFailed && (
          <p role="alert" className="text-danger">
            {tx('Не удалось подготовить фото. Попробуйте другое изображение.')}
          </p>
        )}
      </div>
    </SheetDialog>
  );
}

async function drawAvatar(picture: HTMLImageElement, crop: Crop, pickedType: string): Promise<File> {
  const canvas = Object.assign(document.createElement('canvas'), {
    width: AVATAR_OUTPUT_SIZE,
    height: AVATAR_OUTPUT_SIZE,
  });
  // The crop's offsets are in pixels of the 280 wide circle. Passing the output side scales them
  // by 512 / 280, so an offset of 28 becomes 51.2.
  const { left, top, width, height } = placePicture(picture, crop, AVATAR_OUTPUT_SIZE);
  canvas.getContext('2d')!.drawImage(picture, left, top, width, height);
  // A JPEG stays one; other types become PNG, which keeps transparency. The quality of 0.9 below
  // counts for JPEG only.
  const [type, name] = pickedType === 'image/jpeg' ? [pickedType, 'avatar.jpg'] : ['image/png', 'avatar.png'];
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, 0.9));
  // `toBlob` reports a failure by null and not by an exception.
  if (!blob) throw new Error('The picture could not be encoded');
  return new File([blob], name, { type });
}
