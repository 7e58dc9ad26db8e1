/*
 * Supplies the garage with its list of light animations, its LED colours and a still picture of an
 * animation. Animations and LedPalette both read the shared LightWeaveLibrary and still return an
 * entry, stock or plain red, when it has nothing to offer. Draw turns one keyframe into a texture
 * with a small square for each lamp.
 */
using System.Text.RegularExpressions;
using Vantor.Car;
using Vantor.Car.Effects;

namespace Vantor.UI.Garage;

/// <summary>The light animations and their colours as the garage lists them.</summary>
public static partial class LightWeaveOptions
{
    const int DotPitch = 8, DotGap = 2;    // texels

    static readonly Color32 Unlit = new(255, 255, 255, 26);

    /// <summary>Stock, which has no bits, and then the others by their levels.</summary>
    public static IEnumerable<(string Id, string Name, LightWeaveBitAnimation? Bits)> Animations()
    {
        IEnumerable<LightWeaveBitAnimation> all = LightWeaveLibrary.Shared is { IsReady: true } library ? library.Animations : [];
        // Ids without a level in the ladder get int.MaxValue and so come last. Equal levels are
        // ordered by id, and stock is prepended after the sorting, so it stays first.
        return all.OrderBy(bits => ContentLocks.LightWeaveLadder.GetValueOrDefault(bits.ContentId, int.MaxValue))
            .ThenBy(bits => bits.ContentId, StringComparer.Ordinal)
            .Select(bits => (bits.ContentId, NameOf(bits), (LightWeaveBitAnimation?)bits)).Prepend((LightWeaveSelection.StockId, "STOCK", null));
    }

    public static PaintColor[] LedPalette() => LightWeaveLibrary.Shared?.Palette is { Count: > 0 } palette
        ? [.. palette.Select(swatch => new PaintColor(swatch.id, swatch.id.ToUpperInvariant(), swatch.color))]
        : [new("red", "RED", new Color(1f, 0f, 0f))];

    /// <summary>A still of the animation in white lamps. The caller destroys its texture.</summary>
    public static Sprite Draw(LightWeaveBitAnimation bits)
    {
        var texture = new Texture(bits.Width * DotPitch, bits.Height * DotPitch);
        Span<Color32> texels = texture.Edit<Color32>();
        int keyframe = bits.KeyframeAt(bits.PreviewTick);
        for (int i = 0; i < texels.Length; i++)
        {
            var (y, x) = Math.DivRem(i, texture.Width);
            // The first two texels of each 8-texel cell are gap, which leaves a lamp 6 by 6. For
            // example, x = 17 gives 17 % 8 = 1, a gap, while x = 19 gives 3, inside lamp column 19
            // / 8 = 2.
            bool between = x % DotPitch < DotGap || y % DotPitch < DotGap;
            texels[i] = between ? new Color32(255, 255, 255, 0) : bits.Bit(keyframe, x / DotPitch, y / DotPitch) ? Color32.White : Unlit;
        }
        return new Sprite(texture);
    }

    static string NameOf(LightWeaveBitAnimation bits) => WordBreak().Replace(bits.Name.OrIfBlank(bits.ContentId), " ").ToUpperInvariant();

    /// <summary>
    /// Matches a hyphen or the empty spot between a small and a capital letter, so "NeonWave" and
    /// "neon-wave" both become "NEON WAVE". NameOf must replace before it changes to capitals, or
    /// the second kind of break would be lost.
    /// </summary>
    [GeneratedRegex("-|(?<=[a-z])(?=[A-Z])")]
    private static partial Regex WordBreak();
}
