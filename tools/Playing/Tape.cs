using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Vantor.Tools;

/// <summary>A film of every frame that a scripted player sees, to be looked at frame by frame. It needs ffmpeg.</summary>
public sealed class Tape(string file)
{
    public const int FramesPerSecond = 60;

    Process recorder;

    public int Frames { get; private set; }

    public void Add(Texture picture)
    {
        recorder ??= Start(new Int2(picture.Width, picture.Height));
        recorder.StandardInput.BaseStream.Write(MemoryMarshal.AsBytes(picture.Pixels<Color32>()));
        Frames++;
    }

    Process Start(Int2 size) => Process.Start(new ProcessStartInfo("ffmpeg",
        $"-loglevel error -y -f rawvideo -pix_fmt rgba -s {size.X}x{size.Y} -r {FramesPerSecond} -i - -vf vflip -c:v libx264 -preset ultrafast -crf 10 -pix_fmt yuv444p \"{file}\"")
    { RedirectStandardInput = true });
}
