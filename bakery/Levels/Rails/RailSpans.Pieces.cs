/*
 * Cuts a resolved line into pieces: the track itself, a deck over each crossing and the rows
 * beside it. AddPieces starts the work once the line stands in Lines and its samples have their
 * final states. LayRun lays track and rows alike and drops a piece that does not lie wholly on
 * track, while LayDeck measures the hole this leaves and fills it. Positions are distances along
 * the line, and sample indexes count through the level's whole list, not from the line's start.
 */
using System.Runtime.InteropServices;

namespace Vantor.Bakery.Levels;

// The pieces of track and the rows beside it.
public static partial class RailSpans
{
    const float ShortestModel = 0.1f, Touching = 0.001f;

    static void AddPieces(int line)
    {
        // With no style, or a kind index out of range, this is an empty kind whose null names lay
        // no track and no rows.
        RailKind kind = Style?.Kind(Lines[line].kind) ?? default;
        if (!string.IsNullOrEmpty(kind.segment)) LayRun(line, TrackRun, kind.segmentLength, 0f, 0, 0f);
        // Must follow the track's LayRun, because LayDeck takes the width of its gap from the
        // track pieces already in the list.
        foreach (Crossing crossing in Crossings.Where(crossing => crossing.Line == line)) LayDeck(crossing);
        // The run is the row's index in sideRuns, and ModelLength looks the row up by it, so rows
        // without a kind are skipped but still counted.
        foreach (var (run, row) in (kind.sideRuns ?? []).Index())
            if (!string.IsNullOrEmpty(row.kind)) LayRun(line, run, row.step, row.lateral, row.side, kind.bedDrop);
    }

    /// <summary>Fills each gap between two anchors with whole models, stretched a little, or else with a shortened last one.</summary>
    static void LayRun(int index, int run, float model, float lateral, int side, float drop)
    {
        // Also keeps the division by the model's length below from meeting zero.
        if (model <= ShortestModel) return;
        Line line = Lines[index];
        int firstPiece = Pieces.Count;
        for (int gap = 0; gap + 1 < line.anchorCount; gap++)
        {
            float from = AnchorDistances[line.anchorFirst + gap], to = AnchorDistances[line.anchorFirst + gap + 1];
            // The small addition keeps a gap that is a whole number of models long from losing one
            // to rounding.
            int whole = Maths.FloorToInt((to - from) / model + 1e-4f);
            float rest = to - from - whole * model;
            // With models of 10 m, a gap of 41 m holds 4 and leaves 1 m, within the 2 m that 4
            // models may stretch, so each becomes 10.25 m. A gap of 43 m leaves 3 m, so 4 keep
            // their length and a fifth is cut to 3 m.
            bool stretches = whole >= 1 && rest <= whole * MaxStretch * model;
            float step = stretches ? (to - from) / whole : model;
            for (int i = 0; i < (stretches || rest <= 0.01f ? whole : whole + 1); i++)
            {
                float start = from + step * i, end = MathF.Min(to, start + step);
                PointAt(line, start, out _, out int first);
                PointAt(line, end, out _, out int last);
                PointAt(line, (start + end) / 2f, out _, out int middle);
                // PointAt gives the sample at or before the end, so one more is taken to enclose
                // the piece, but never one of the next line.
                last = Math.Min(line.first + line.count - 1, last + 1);
                if (!IsTrack(first, last, middle, start, end)) continue;

                Sample at = Samples[middle];
                // A row with side 0 follows the road, so its lateral changes sign where the road
                // changes sides. Away from any road along is not a number.
                Pieces.Add(new Piece
                {
                    line = index,
                    run = run,
                    lateral = run < 0 ? 0f : lateral * (side != 0 ? Math.Sign(side) : RoadSide(at)),
                    drop = drop,
                    start = start,
                    length = end - start,
                    stretch = stretches ? step / model : 1f,
                    cut = stretches ? model : end - start,
                    sector = at.sector,
                    along = at.sector >= 0 ? at.road.along : float.NaN,
                    firstSample = first,
                    lastSample = last,
                });
            }
        }
        // Only the pieces added by this call are compared, so a run is never joined to another run
        // or line. The span looks straight into the list, which must not grow while it is in use.
        CloseEnds(CollectionsMarshal.AsSpan(Pieces)[firstPiece..]);
    }

    /// <summary>Fills the gap that a crossing leaves in the track.</summary>
    static void LayDeck(in Crossing crossing)
    {
        if (string.IsNullOrEmpty(Style?.deck) || Style.deckLength <= ShortestModel) return;
        int index = crossing.Line;
        Piece[] track = [.. Pieces.Where(piece => piece.line == index && piece.run == TrackRun)];
        float middle = (crossing.Enter + crossing.Leave) / 2f;
        // Dropped track pieces make the hole wider than the crossing itself, so it is measured
        // from the last piece before the middle to the first one after it. The crossing's own ends
        // serve where there is no such piece.
        float from = track.Where(piece => piece.start < middle).Select(piece => piece.start + piece.length).DefaultIfEmpty(crossing.Enter).Max();
        float to = track.Where(piece => piece.start > middle).Select(piece => piece.start).DefaultIfEmpty(crossing.Leave).Min();
        // If the nearest track lies beyond a bridge or tunnel, this stops the deck where the
        // ground beside the crossing ends.
        from = MathF.Max(from, GroundEnd(Lines[index], crossing.FirstSample, -1));
        to = MathF.Min(to, GroundEnd(Lines[index], crossing.LastSample, 1));
        // Deck models are stretched or squeezed, not cut: a hole of 13.5 m with a deck of 2 m
        // takes 7 pieces of about 1.93 m each.
        int pieces = Math.Max(1, Maths.RoundToInt((to - from) / Style.deckLength));
        float step = (to - from) / pieces;
        for (int i = 0; i < pieces; i++)
        {
            PointAt(Lines[index], from + step * i, out _, out int first);
            PointAt(Lines[index], from + step * (i + 1), out _, out int last);
            Pieces.Add(new Piece
            {
                line = index,
                run = DeckRun,
                start = from + step * i,
                length = step,
                stretch = step / Style.deckLength,
                cut = Style.deckLength,
                sector = Samples[first].sector,
                along = crossing.Along,
                firstSample = first,
                lastSample = last,
                startCap = i == 0,
                endCap = i == pieces - 1,
            });
        }
    }

    /// <summary>How far the line runs on over the ground beside a crossing, up to a bridge, a tunnel or its end.</summary>
    static float GroundEnd(in Line line, int sample, int step)
    {
        var samples = SamplesOf(line);
        // The crossing counts samples through the whole level, the span from the line's start.
        int at = sample - line.first;
        while (at + step >= 0 && at + step < samples.Length && samples[at + step].state == RailState.Track) at += step;
        return samples[at].distance;
    }

    /// <summary>
    /// The range may reach past the piece, so samples outside its distances are ignored. A piece
    /// shorter than the spacing of samples may hold none, and then the sample at or before its
    /// middle decides alone.
    /// </summary>
    static bool IsTrack(int first, int last, int middle, float start, float end)
    {
        for (int i = first; i <= last; i++)
            if (Samples[i].distance >= start && Samples[i].distance <= end && Samples[i].state != RailState.Track) return false;
        return Samples[middle].state == RailState.Track;
    }

    /// <summary>A run shows its end faces wherever it is interrupted or changes sides.</summary>
    static void CloseEnds(Span<Piece> pieces)
    {
        for (int i = 0; i < pieces.Length; i++)
        {
            // Neighbours in the list must be neighbours along the line, which the order of laying
            // gives. Laterals may be compared exactly, as within a run they differ only in sign.
            pieces[i].startCap = i == 0 || !Joins(pieces[i - 1], pieces[i]);
            pieces[i].endCap = i == pieces.Length - 1 || !Joins(pieces[i], pieces[i + 1]);
        }

        static bool Joins(in Piece before, in Piece after) =>
            MathF.Abs(before.start + before.length - after.start) <= Touching && before.lateral == after.lateral;
    }
}
