/*
 * Copies a palette's values into read-only fields and samples its gradients into tables, so that
 * composing on a worker thread does not touch the live palette. ArcadeTextCache captures one
 * before it starts the composition, and later palette edits therefore do not reach a picture in
 * progress. The sampling methods all read their table through Sample.
 */
namespace Vantor.Rendering;

public sealed partial class ArcadeTextPalette
{
    /// <summary>The palette's values at one moment, for any thread to read.</summary>
    public readonly struct Snapshot(ArcadeTextPalette p)
    {
        public readonly Color Glow = p.glowColor, DarkOutline = p.darkOutlineColor, LightOutline = p.lightOutlineColor;
        public readonly float GlowWidth = p.glowWidth, GlowBlur = p.glowBlur, GlowStrength = p.glowStrength;
        public readonly float OuterOutlineWidth = p.outerOutlineWidth, LightOutlineWidth = p.lightOutlineWidth;
        public readonly float InnerOutlineWidth = p.innerOutlineWidth;
        public readonly Color Shadow = p.shadowColor;
        public readonly Vector2 ShadowOffset = p.shadowOffset;
        public readonly float ShadowWidth = p.shadowWidth, ShadowOpacity = p.shadowOpacity, ShineStrength = p.shineStrength;
        public readonly float FineEdgeOffset = p.fineEdgeOffset, FineEdgeWidth = p.fineEdgeWidth, FineEdgeOpacity = p.fineEdgeOpacity;
        public readonly float ChromeBevelWidth = p.chromeBevelWidth, ChromeRoundness = p.chromeRoundness;
        public readonly float ChromeBevelHeight = p.chromeBevelHeight, ChromeSmoothing = p.chromeSmoothing, ChromeEnvTilt = p.chromeEnvTilt;
        public readonly Color ChromeSpecular = p.chromeSpecularColor, ChromeRim = p.chromeRimColor, ChromeContour = p.chromeContourColor;
        public readonly float ChromeLightAngle = p.chromeLightAngle, ChromeLightElevation = p.chromeLightElevation;
        public readonly float ChromeSpecularPower = p.chromeSpecularPower, ChromeSpecularStrength = p.chromeSpecularStrength;
        public readonly float ChromeRimStrength = p.chromeRimStrength, ChromeContourWidth = p.chromeContourWidth;

        /// <summary>
        /// Filled only by the constructor: a default Snapshot has null tables, and sampling it
        /// throws.
        /// </summary>
        readonly Color[] _fill = SampleGradient(p.fillGradient), _shine = SampleGradient(p.shineGradient);
        readonly Color[] _chromeEnv = SampleGradient(p.chromeEnvironment);

        /// <summary>
        /// Blends the two neighbouring entries; t is clamped to 0 to 1, and the table needs at
        /// least one entry.
        /// </summary>
        public static Color Sample(Color[] table, float t)
        {
            float place = Maths.Clamp01(t) * (table.Length - 1);
            int index = (int)place;
            // With 256 entries, t = 0.5 gives place 127.5, halfway between entries 127 and 128. At
            // t = 1 the index is 255 and has no right neighbour, so the last entry is returned as
            // it is.
            return index < table.Length - 1 ? Color.Lerp(table[index], table[index + 1], place - index) : table[^1];
        }

        public Color SampleFill(float t) => Sample(_fill, t);

        public Color SampleShine(float t) => Sample(_shine, t);

        public Color SampleChromeEnvironment(float t) => Sample(_chromeEnv, t);
    }
}
