/*
 * Paints conifers, pines and bamboo as polygons on the shared canvas, where later shapes cover
 * earlier ones, so the order of calls decides what stands in front. Conifer lays a trunk and then
 * skirts, each a fan of outlines that Skirt gets from Bough. Pine and Bamboo build curved stems
 * from short Trunk pieces and hang clumps of leaves on them. Trunk gives all three their bark,
 * with a left and a right side for the light.
 */
namespace Vantor.Bakery.Painting;

// Cedars, firs, pines and bamboo.
public sealed partial class MotifPainter
{
    /// <summary>
    /// Skirts from the foot up. Each first shades what lies under it: this paper on paper is what gives the tree its body.
    /// </summary>
    void Conifer(Rect frame, float trunk, int skirts)
    {
        float girth = frame.Height * 0.016f, lean = Shake(0.05f), up = trunk + 0.03f;
        Trunk(At(frame, 0f, 0f), At(frame, lean * 0.7f, 0.7f), girth, girth * 0.4f);
        // Dead stubs on the bare part of the trunk, from 45% of its height up; a trunk of 0 has
        // none.
        for (float stub = trunk * 0.45f; stub < trunk; stub += Between(0.03f, 0.07f))
        {
            var tip = At(frame, Maths.Sign(Shake(1f)) * Between(0.15f, 0.4f), stub + Shake(0.012f));
            canvas.Limb(At(frame, lean * stub, stub), tip, girth * 0.25f, girth * 0.08f, new Dab(0f, 0.2f, 1f));
        }

        for (int skirt = 0; skirt < skirts; skirt++)
        {
            // Skirts stand closer towards the top. With trunk 0.1 and 10 skirts, the spacing falls
            // from 0.106 to 0.068, and the last hem lies at about 0.93.
            float share = (float)skirt / skirts, spacing = (0.95f - trunk) / skirts * (1.25f - 0.5f * share);
            float taper = MathF.Pow(1f - 0.97f * share, 0.88f) * Maths.SmoothStep(0.82f, 1f, share * 6f);
            // Reaching 2.4 spacings up makes neighbouring skirts overlap. The last one ends at
            // exactly 1, so the tree fills its height.
            var apex = At(frame, lean * up, skirt == skirts - 1 ? 1f : Math.Min(0.98f, up + spacing * 2.4f));
            var hem = At(frame, lean * up + Shake(0.06f) * taper, up);
            Skirt(apex, hem, frame.Width * 0.49f * taper * Between(0.8f, 1f), spacing * frame.Height, 0.42f + 0.16f * share);
            up += spacing;
        }
    }

    /// <summary>A fan of drooping boughs, the outer ones first so that those in front overlap them.</summary>
    void Skirt(Vector2 apex, Vector2 hem, float halfWidth, float spacing, float open)
    {
        // The lowest bit makes the count odd, so one bough hangs in the middle: a half width of 60
        // at spacing 50 gives 4, then 5. At least 3 also keeps count - 1 above zero.
        int count = Math.Clamp((int)(halfWidth / spacing * 3.4f) | 1, 3, 7);
        List<(Vector2[] Outline, float Across)> boughs = [];
        for (int i = 0; i < count; i++)
        {
            // The outermost boughs turn about 81 degrees from straight down, so they spread
            // sideways while the middle one droops.
            float across = 2f * i / (count - 1) - 1f, turn = across * 1.42f + Shake(0.1f);
            var tip = hem
                + new Vector2(MathF.Sin(turn) * halfWidth * Between(0.92f, 1.1f), -spacing * MathF.Cos(turn) * Between(0.35f, 0.85f));
            boughs.Add((Bough(apex, tip, halfWidth / count * (1.45f - 0.7f * across * across)), across));
        }
        // All shadows fall before any bough of this skirt is filled, or they would darken the
        // skirt itself. Shade leaves unpainted samples empty, so no shadow shows beside the tree.
        foreach (var (outline, _) in boughs) canvas.Shade([.. outline.Select(point => point - Vector2.Up * spacing * 0.42f)], Shaded);
        foreach (var (outline, across) in boughs.OrderByDescending(bough => Math.Abs(bough.Across)))
            canvas.Fill(outline, new Dab(across * 0.9f + Shake(0.22f), open + Shake(0.12f)));
    }

    /// <summary>A spray that falls steeply from the trunk, sweeps outward and ends in teeth.</summary>
    Vector2[] Bough(Vector2 root, Vector2 tip, float halfWidth)
    {
        const int Teeth = 5;
        // The knee lies 22% of the way across but 82% of the way down, which bends the curve into
        // a steep fall and then a sweep outward.
        var knee = new Vector2(Maths.Lerp(root.X, tip.X, 0.22f), Maths.Lerp(root.Y, tip.Y, 0.82f));
        Vector2 Spine(float t) => Vector2.Lerp(Vector2.Lerp(root, knee, t), Vector2.Lerp(knee, tip, t), t);
        IEnumerable<Vector2> Edge(int side)
        {
            for (int tooth = 0; tooth < Teeth; tooth++)
            {
                // Teeth sit on the outer half only, with t from about 0.53 to 0.99. The reach is
                // widest near t = 0.74 and narrows to the tip.
                float t = 0.5f + 0.5f * (tooth + Between(0.3f, 0.9f)) / Teeth, reach = halfWidth * MathF.Sin(MathF.PI * t * t * 0.92f);
                var outward = (Spine(t + 0.01f) - Spine(t)).Normalized().Perpendicular * side * reach;
                yield return Spine(t) + outward - Vector2.Up * reach * 0.25f;
                yield return Spine(t - 0.01f) + outward * 0.62f;
            }
        }
        // One edge runs out to the tip and the other is reversed to run back, so the outline goes
        // round once without crossing over.
        return [root, .. Edge(-1), tip, .. Edge(1).Reverse()];
    }

    /// <summary>A crooked trunk that carries flat pads of needles.</summary>
    void Pine(Rect frame, float trunk)
    {
        float bend = Between(0.12f, 0.22f) * Maths.Sign(Shake(1f)), phase = Between(0f, 2f), girth = frame.Height * 0.02f;
        // The sway is 0 at the foot, whatever the phase, and grows with height.
        Vector2 Stem(float up) => At(frame, bend * (MathF.Sin(up * 6f + phase) - MathF.Sin(phase)) * up, up);
        // Pieces are 0.065 long but 0.06 apart; the overlap closes the joints where the stem
        // bends.
        for (float up = 0f; up < 0.86f; up += 0.06f)
            Trunk(Stem(up), Stem(up + 0.065f), girth * (1f - 0.7f * up), girth * (0.96f - 0.7f * up));

        for (int pad = 0; pad < motif.parts; pad++)
        {
            float share = pad / (motif.parts - 1f), up = Maths.Lerp(trunk, 0.9f, MathF.Pow(share, 0.8f));
            // Pads alternate sides, even ones left, and the factor falls to 0, so the last pad
            // sits on top of the stem.
            float across = (pad % 2 * 2 - 1) * Between(0.3f, 0.52f) * (1f - share * share);
            var centre = At(frame, across, up) + new Vector2((Stem(up).X - frame.Center.X) * share, 0f);
            // The bough leaves the stem 0.08 below its pad, and is painted first so that the
            // needles cover its end.
            canvas.Limb(Stem(up - 0.08f), centre, girth * 0.4f, girth * 0.15f, new Dab(0f, 0.25f, 1f));
            var radii = new Vector2(frame.Width * Between(0.15f, 0.21f), frame.Height * Between(0.04f, 0.055f));
            Clump(centre, radii, frame.Height * motif.leaf, new Dab(across, 0.46f), slimness: 0.3f);
        }
    }

    /// <summary>A stand of canes that bow outward under plumes of narrow leaves.</summary>
    void Bamboo(Rect frame)
    {
        for (int cane = 0; cane < motif.parts; cane++)
        {
            float foot = Shake(0.35f), bow = foot * 0.7f + Shake(0.28f), top = Between(0.68f, 0.95f), depth = (float)cane / motif.parts;
            // The cube keeps the lower cane nearly straight: halfway up it has only an eighth of
            // its bow.
            Vector2 Stem(float t) => At(frame, foot + bow * t * t * t, top * t);
            // Pieces are 0.057 long and 0.06 apart, which leaves thin gaps like the joints of a
            // cane. The half widths are in texels and don't grow with the frame.
            for (float t = 0f; t < 0.9f; t += 0.06f) Trunk(Stem(t), Stem(t + 0.057f), 2.8f - 2f * t, 2.7f - 2f * t);
            for (float t = Between(0.36f, 0.5f); t < 1f; t += 0.055f)
            {
                var radii = new Vector2(frame.Width * (0.17f - 0.13f * t), frame.Height * 0.028f);
                var centre = Stem(t) + new Vector2(Shake(radii.X * 0.5f), 0f);
                // Later canes stand in front and get more open sky through depth, as do leaves
                // higher up.
                Clump(centre, radii, frame.Height * motif.leaf, new Dab(foot + bow, 0.22f + 0.2f * depth + 0.2f * t), slimness: 0.22f);
            }
        }
    }

    /// <summary>Two halves, so that the light can fall on one of them.</summary>
    void Trunk(Vector2 from, Vector2 to, float fromHalf, float toHalf)
    {
        canvas.Limb(from, to, fromHalf, toHalf, new Dab(-0.8f, 0.36f, 1f));
        // Covers the right half of the limb just painted: with a half width of 4, the first spans
        // -4 to 4 and this one 0 to 4.
        canvas.Limb(from + Vector2.Right * fromHalf / 2f, to + Vector2.Right * toHalf / 2f, fromHalf / 2f, toHalf / 2f,
            new Dab(0.8f, 0.36f, 1f));
    }
}
