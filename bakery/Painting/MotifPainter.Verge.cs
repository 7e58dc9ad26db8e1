/*
 * Builds low plants from leaves, limbs and filled shapes, scattered by chance over the frame that
 * Paint hands in. Pampas starts with Grass and Flowers with Bush, so a change to either shows in
 * both plants. The Dab's third value is 1 for plumes, petals and every third fallen leaf, which
 * gives them the second material.
 */
namespace Vantor.Bakery.Painting;

// The small plants beside the road. Their second material is the blossom.
public sealed partial class MotifPainter
{
    void Grass(Rect frame)
    {
        for (int blade = 0; blade < motif.parts; blade++)
        {
            float across = Shake(0.62f), height = Between(0.45f, 1f) * (1f - across * across);
            // Tips lean further out than roots. The outermost could reach 0.62 * 1.35 + 0.2 =
            // 1.04, hence the clamp.
            var tip = At(frame, Maths.ClampSigned(across * 1.35f + Shake(0.2f)), height);
            Blade(At(frame, across * 0.6f, 0f), tip, frame.Width * 0.011f, new Dab(across, 0.2f + 0.62f * blade / motif.parts));
        }
    }

    /// <summary>Tall grass whose plumes all nod with one wind.</summary>
    void Pampas(Rect frame)
    {
        Grass(frame with { Height = frame.Height * 0.62f });
        // Whole division: 14 parts give 2 plumes, fewer than 5 give none.
        for (int plume = 0; plume < motif.parts / 5; plume++)
        {
            float across = Shake(0.55f);
            var neck = At(frame, across, Between(0.55f, 0.8f));
            canvas.Limb(At(frame, across * 0.3f, 0f), neck, 1.1f, 0.8f, new Dab(0f, 0.55f));
            for (int strand = 0; strand < 4; strand++)
            {
                // From nearly upright at 80 degrees down to 35, all to one side. The highest neck,
                // 0.8, plus 0.19 stays just inside the frame.
                var tip = neck + Vector2.FromAngle(80f - 15f * strand + Shake(6f)) * frame.Height * (0.19f - 0.015f * strand);
                canvas.Leaf(neck, tip, 0.15f, new Dab(across, 0.85f - 0.14f * strand, 1f));
            }
        }
    }

    void Fern(Rect frame)
    {
        for (int frond = 0; frond < motif.parts; frond++)
        {
            float across = (frond % 2 * 2 - 1) * (frond + 1f) / motif.parts * 0.88f, top = Between(0.8f, 0.98f) - 0.45f * across * across;
            // Inner fronds still rise at their tips. At across 0.88 the sine peaks near t = 0.75,
            // so outer ones droop.
            Vector2 Rib(float t) => At(frame, across * t, top * MathF.Sin(t * (1.3f + 0.9f * Math.Abs(across))));
            var dab = new Dab(across, 0.3f + 0.22f * (frond % 3));
            for (float t = 0.15f; t < 1f; t += 0.07f)
            {
                var along = (Rib(t + 0.02f) - Rib(t)).Normalized() * frame.Height * 0.19f * (1.15f - t);
                canvas.Leaf(Rib(t), Rib(t) + along.Rotated(60f), 0.4f, dab);
                canvas.Leaf(Rib(t), Rib(t) + along.Rotated(-60f), 0.4f, dab);
            }
        }
    }

    void Flowers(Rect frame)
    {
        Bush(frame);
        for (int head = 0; head < motif.parts * 2; head++)
        {
            var place = Spread(head, motif.parts * 2);
            // The lower half of the disc is folded up, so heads sit between 0.2 and 0.8 of the
            // height.
            var centre = At(frame, place.X * 0.7f, 0.2f + Math.Abs(place.Y) * 0.6f);
            for (int petal = 0; petal < 9; petal++)
            {
                var spot = Spread(petal, 9);
                canvas.Oval(centre + spot * frame.Height * 0.05f, new Vector2(frame.Height * 0.026f),
                    new Dab(spot.X * 0.6f, 0.62f + 0.3f * spot.Y, 1f));
            }
        }
    }

    /// <summary>Fallen leaves as seen from above, thickest in the middle. Some are of the second colour.</summary>
    void Litter(Rect frame, float share)
    {
        // Paint passes its trunk value as the share, so motif.trunk sets how dense each variant
        // is. At least one leaf remains, as the count is divided by below.
        int leaves = Math.Max(1, Maths.RoundToInt(motif.parts * share));
        for (int leaf = 0; leaf < leaves; leaf++)
        {
            var place = Spread(leaf, leaves) * Between(0.25f, 0.9f) + Vector2.UnitY * 0.12f * MathF.Sin(4f * leaf / leaves);
            var centre = At(frame, place.X, place.Y * 0.5f + 0.5f);
            var half = Vector2.FromAngle(Between(0f, 360f)) * frame.Height * motif.leaf * Between(0.4f, 0.6f);
            canvas.Leaf(centre - half, centre + half, 0.62f, new Dab(0f, Between(0.25f, 0.95f), leaf % 3 == 0 ? 1f : 0f));
        }
    }

    void Blade(Vector2 root, Vector2 tip, float halfWidth, Dab dab)
    {
        // The bend has gone 0.62 of the way up but 0.35 across, so a blade rises first and then
        // leans.
        Vector2 bend = new(Maths.Lerp(root.X, tip.X, 0.35f), Maths.Lerp(root.Y, tip.Y, 0.62f)), half = Vector2.Right * halfWidth;
        canvas.Fill([root - half, bend - half * 0.8f, tip, bend + half * 0.8f, root + half], dab);
    }
}
