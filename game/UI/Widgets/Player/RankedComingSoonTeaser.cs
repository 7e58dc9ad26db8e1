/*
 * Fills two rows of badges with species 0 to 3 and 4 to 7 and slides them in opposite directions.
 * A row can jump back unseen after four badges, since its images then repeat; this needs the
 * badges to stand spacing apart.
 */
using Vantor.Rendering;

namespace Vantor.UI.Widgets;

/// <summary>Two endless rows of the ladder's species that drift past each other. Each row's images repeat every four.</summary>
public sealed class RankedComingSoonTeaser : Component
{
    const int SpeciesPerRow = 4;

    [Authored] RankBadgeCatalog rankBadges;
    [Authored] UiRect top, bottom;
    [Authored] float spacing = 82f, speed = 22f;

    float offset;

    protected override void OnCreate()
    {
        Fill(top, firstSpecies: 0);
        Fill(bottom, firstSpecies: SpeciesPerRow);
    }

    protected override void OnFrame()
    {
        float period = spacing * SpeciesPerRow;
        offset = Maths.Repeat(offset + speed * Time.UnscaledFrame, period);
        // With a period of 82 * 4 = 328, the shift runs from -164 to 164 and starts over.
        float shift = offset - period / 2f;
        (top.Position, bottom.Position) = (top.Position.WithX(shift), bottom.Position.WithX(-shift));
    }

    void Fill(UiRect row, int firstSpecies)
    {
        foreach ((int index, Image badge) in row.Node.FindAllInChildren<Image>().Index())
        {
            // In the lower row, badge 5 gets species 4 + 5 % 4 = 5, at that species' first tier.
            RankedLadder.Tier novice = RankedLadder.At((firstSpecies + index % SpeciesPerRow) * RankedLadder.DivisionsPerSpecies);
            RankArt.Show(badge, badge.Node.Get<Y2KHologramGraphic>(), rankBadges, novice);
        }
    }
}
