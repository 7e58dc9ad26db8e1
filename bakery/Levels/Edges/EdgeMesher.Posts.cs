/*
 * Places posts with their feet under a guard rail, and delineators on top of it. Posts sets end
 * posts a fixed reach inside the span's free ends and fills the rest from a regular grid, leaving
 * out grid posts that would crowd them. Post takes its height and position from RailEnd, so posts
 * sink and swing with the rail. Delineators follow a grid of their own and stand only where the
 * rail is at full height; each is a short box with a six-sided drum made from the same rings as
 * the tubes.
 */
namespace Vantor.Bakery.Levels;

// What carries a guard rail, and the reflectors that stand on it.
public sealed partial class EdgeMesher
{
    const float LeastPostHeight = 0.05f;
    const int DelineatorsOff = 2;
    const float HeadHeight = 0.22f, HeadRadius = 0.1f, HeadHalfLength = 0.05f;     // a delineator's drum, above the rail
    const float FaceRadius = 0.09f, FaceProud = 0.005f;

    void Posts(in EdgeSpans.Span span, int side)
    {
        float spacing = MathF.Max(style.postSpacing, 0.5f);
        float reach = style.shape == RailShape.TwinTube ? style.tubeOverhang : style.curlReach;
        float first = span.start + reach, last = span.end - reach;
        // On a shorter stretch the two end posts would nearly touch, so the grid alone serves it.
        bool roomForEndPosts = last - first >= spacing / 2;
        bool startPost = roomForEndPosts && EndPost(span, -1), endPost = roomForEndPosts && EndPost(span, 1);

        foreach (float along in GridOn(span, spacing))
        {
            // With a spacing of 4 and the first post at 10.5, grid posts before 12.5 are left out.
            bool crowdsEndPost = startPost && along < first + spacing / 2 || endPost && along > last - spacing / 2;
            if (!crowdsEndPost) Post(span, side, along);
        }
        if (startPost && Owns(first)) Post(span, side, first);
        if (endPost && Owns(last)) Post(span, side, last);
    }

    /// <summary>
    /// Ends that are buried, swung into a wall or turned down get no post of their own.
    /// </summary>
    bool EndPost(in EdgeSpans.Span span, int dir) => CurlEnd(span, dir) || style.shape == RailShape.TwinTube && EndsFreely(span, dir);

    void Post(in EdgeSpans.Span span, int side, float along)
    {
        var offset = RailEnd(span, side, along);
        float height = style.PostHeight + offset.Drop;
        // The drop is 0 or negative. Where the rail goes into the ground, the post shrinks with it
        // and is left out once under 5 cm.
        if (height < LeastPostHeight) return;

        var s = At(along);
        // The setback is measured to the post's road face, so half its width is added to reach the
        // centre.
        var foot = s.Edge(side) + s.Out(side) * (offset.Flare + style.postSetback + style.postWidth / 2);
        // A beam hides the top of a post that ends more than 1 cm below the beam's upper edge,
        // which saves the lid.
        bool topShows = style.shape == RailShape.TwinTube || height > style.BeamTop - 0.01f;
        Box(foot, s.Out(side), s.forward, new(style.postWidth, height, style.postDepth), (0, height / style.BeamTop), topShows);
        Foot(foot, s.Out(side), s.forward);
    }

    void Foot(Vector3 centre, Vector3 across, Vector3 along)
    {
        var size = style.footSize;
        var corners = BoxCorners(across, along, size.X, size.Z);
        // The foot is centred on the ground line, with half its height below, so that no gap shows
        // where the ground is uneven.
        var halfRise = Vector3.Up * (size.Y / 2);
        int low = builder.VertexCount, high = low + 4;
        for (int i = 0; i < 4; i++) Vert(centre + corners[i] - halfRise, corners[i].Normalized(), new(i % 2 * size.X, 0));
        for (int i = 0; i < 4; i++) Vert(centre + corners[i] + halfRise, Vector3.Up, new(i % 2 * size.X, size.Y));

        // Quad takes its corners as two pairs, while the corners run round the box, so the last
        // two change places.
        Quad(Sub.Foot, high, high + 1, high + 3, high + 2, Vector3.Up);
        for (int i = 0; i < 4; i++)
        {
            int next = (i + 1) % 4;
            // The sum of two neighbouring corners points out through the middle of the side
            // between them.
            Quad(Sub.Foot, low + i, low + next, high + i, high + next, corners[i] + corners[next]);
        }
    }

    void Delineators(in EdgeSpans.Span span, int side)
    {
        foreach (float along in GridOn(span, MathF.Max(style.delineatorSpacing, 1)))
        {
            var s = At(along);
            if (spans.Weight(span, along) < 0.999f || s.delineators == DelineatorsOff) continue;

            var onRail = s.Edge(side) + s.Out(side) * style.delineatorOffset + Vector3.Up * style.BeamTop;
            // The box reaches from 0.025 below the rail's top to 0.125 above it. The drum's lowest
            // point is at 0.12, so the open top is hidden inside it.
            Box(onRail + Vector3.Down * 0.025f, s.Out(side), s.forward, new(0.05f, 0.15f, 0.05f), (1, 1), lid: false);
            // Forward and right in equal parts turn the drum 45 degrees from the road.
            DelineatorHead(onRail + Vector3.Up * HeadHeight, (s.forward + s.right).Normalized());
        }
    }

    /// <summary>A drum with a reflector at each end.</summary>
    void DelineatorHead(Vector3 centre, Vector3 axis)
    {
        var sideways = Vector3.Cross(axis, Vector3.Up).Normalized();
        JoinRings(Rim(-axis), Rim(axis));
        Reflector(-axis);
        Reflector(axis);

        int Rim(Vector3 end)
        {
            for (int k = 0; k < RingSides; k++)
            {
                var radial = RingDirection(k, Vector3.Up, sideways);
                Vert(centre + radial * HeadRadius + end * HeadHalfLength, radial, Vector2.UnitY);
            }
            return builder.VertexCount - RingSides;
        }

        void Reflector(Vector3 facing)
        {
            var middle = centre + facing * (HeadHalfLength + FaceProud);
            int first = Vert(middle, facing, new(0.5f));
            for (int k = 0; k < RingSides; k++)
            {
                // Maps the ring onto a circle that fills the texture: k = 0 lies at (1, 0.5),
                // around the centre at (0.5, 0.5).
                var uv = (Vector2.One + Vector2.FromAngle(k * 360f / RingSides)) / 2;
                Vert(middle + RingDirection(k, Vector3.Up, sideways) * FaceRadius, facing, uv);
            }
            Fan(Sub.DelineatorFace, first, facing);
        }
    }
}
