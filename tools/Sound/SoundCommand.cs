/*
 * Records a subject through SoundTakes, writes it as a WAV file and prints its loudness and
 * spectrum. The game is reset and started before each recording, and the file is written before
 * the figures are worked out. WriteWave stands by itself and takes any number of channels of equal
 * length.
 */
using Vantor.App;
using Vantor.Bakery.Sound;
using Vantor.Engine.Signal;

namespace Vantor.Tools;

public sealed class SoundCommand : ICommand
{
    public string Name => "sound";
    public string Purpose => "Records a sound of the game, and prints how loud it is.";
    public string Usage => "SUBJECT OUT.wav [--stale]" + SoundTakes.Usage;

    public int Run(Arguments arguments)
    {
        if (arguments.Words is not [var subject, var file] || !file.EndsWith(".wav")) throw new UsageException("./tool sound " + Usage);
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        // Opened before the game starts, so an error logged at startup also makes the exit code 1,
        // although the file is still written.
        using var log = new LogCapture();
        GameLoop.Reset();
        GameStartup.Stages.Run(() => { });
        float[][] sound = SoundTakes.Record(subject, arguments);
        WriteWave(file, sound);

        var spectrum = new Spectrum(sound[0]);
        Console.WriteLine($"{file}: {sound[0].Length / (float)AudioSystem.SampleRate:0.0} s, {Loudness.Mean(sound):0.0} LUFS, "
            + $"loudest moment {Loudness.Burst(sound):0.0} LUFS, peak {Measure.PeakDb(sound):0.0} dBFS, "
            + $"centre {spectrum.CentroidHz:0} Hz, {spectrum.Slope:0.0} dB an octave");
        return log.Errors.Count == 0 ? 0 : 1;
    }

    public static void WriteWave(string file, float[][] channels)
    {
        const int FormatBytes = 16, WholeNumbers = 1, Bits = 16, Rate = AudioSystem.SampleRate;
        int frameBytes = channels.Length * Bits / 8, dataBytes = frameBytes * channels[0].Length;
        using var writer = new BinaryWriter(File.Create(file));
        writer.Write("RIFF"u8);
        // The size counts all that follows this field: 20 bytes of marks and lengths, the 16 of
        // the format and the samples.
        writer.Write(20 + FormatBytes + dataBytes);
        writer.Write("WAVEfmt "u8);
        // Pairs of 16-bit fields are packed into one number, the lower half first in the file: for
        // stereo, 1 | 2 << 16 writes format 1 and then 2 channels.
        foreach (int word in new[] { FormatBytes, WholeNumbers | channels.Length << 16, Rate, Rate * frameBytes, frameBytes | Bits << 16 })
            writer.Write(word);
        writer.Write("data"u8);
        writer.Write(dataBytes);
        // Channels alternate sample by sample. Without the clamp a sample of 1.2 would become
        // 39320, which a short cannot hold.
        for (int frame = 0; frame < channels[0].Length; frame++)
            foreach (float[] channel in channels) writer.Write((short)MathF.Round(Maths.ClampSigned(channel[frame]) * short.MaxValue));
    }
}
