using System.Runtime.InteropServices;
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;
using Font = HarfBuzzSharp.Font;

namespace Vantor.Localization.Shaping;

/// <summary>The native shaper, which turns a run of characters into placed glyphs. Nothing loads it before a profile asks for it.</summary>
public static class HB
{
    /// <summary>Lengths are the font's design units; the cluster is an index into the whole text.</summary>
    public readonly record struct GlyphInfo(uint glyphId, int cluster, int xAdvance, int xOffset, int yOffset);

    public static bool Loads => NativeLibrary.TryLoad("libHarfBuzzSharp", typeof(Blob).Assembly, null, out _);

    public static Font CreateFont(byte[] file, out int unitsPerEm)
    {
        nint storage = Marshal.AllocHGlobal(file.Length);
        Marshal.Copy(file, 0, storage, file.Length);
        using var blob = new Blob(storage, file.Length, MemoryMode.ReadOnly, () => Marshal.FreeHGlobal(storage));
        using var face = new Face(blob, 0);
        if (face.GlyphCount == 0) throw new InvalidOperationException("Native shaping font creation failed.");
        unitsPerEm = face.UnitsPerEm;
        var font = new Font(face);
        font.SetFunctionsOpenType();
        return font;
    }

    /// <summary>Shapes one run of a text, which sees what stands round it in the context.</summary>
    public static void Shape(Font font, Buffer buffer, int[] text, Range context, Range run, bool rightToLeft, string script,
        List<GlyphInfo> into)
    {
        buffer.ClearContents();
        buffer.Direction = rightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        buffer.Script = Script.Parse(script);
        buffer.Flags = BufferFlags.RemoveDefaultIgnorables;
        buffer.AddCodepoints(text.AsSpan(context), run.Start.Value - context.Start.Value, run.End.Value - run.Start.Value);
        buffer.ContentType = ContentType.Unicode;
        font.Shape(buffer);

        into.Clear();
        var glyphs = buffer.GetGlyphInfoSpan();
        var places = buffer.GetGlyphPositionSpan();
        for (int i = 0; i < glyphs.Length; i++)
        {
            int cluster = context.Start.Value + (int)glyphs[i].Cluster;
            into.Add(new GlyphInfo(glyphs[i].Codepoint, cluster, places[i].XAdvance, places[i].XOffset, places[i].YOffset));
        }
    }
}
