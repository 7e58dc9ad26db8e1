namespace Vantor.Audio.Synth;

/// <summary>A mistake in the text of an engine, a clip or a song.</summary>
/// <param name="file">None for the text that is being built.</param>
public sealed class LineFault(int line, string message, string? file = null) : FormatException(message)
{
    public int Line => line;
    public string? File => file;
}
