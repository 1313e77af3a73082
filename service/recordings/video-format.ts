import {
  type AudioCodec,
  type IsobmffOutputFormatOptions,
  Mp4OutputFormat,
  type OutputFormat,
  type VideoCodec,
  WebMOutputFormat,
} from 'mediabunny';

const webM = new WebMOutputFormat();

/** Format in which every browser plays what has these codecs: MP4, but Firefox shows no VP8 in it. */
export function formatOf(
  picture: VideoCodec | undefined,
  sound: AudioCodec | undefined,
  options: IsobmffOutputFormatOptions,
): OutputFormat {
  const codecs: readonly string[] = webM.getSupportedCodecs();
  const isWebM = picture === 'vp8' && (!sound || codecs.includes(sound));
  return isWebM ? webM : new Mp4OutputFormat(options);
}
