/*
 * Lays out the mission cards and the week card for both forms of the screen. RememberBoard keeps
 * the authored positions and has to run first; PlaceBoard then restores them or spreads the rows
 * over the free height. Both ways go through PlaceCard, which also writes cardHome, where the
 * slide-in of the cards comes to rest.
 */
namespace Vantor.UI.Rewards;

// After a race the board spreads over the room that there is above CONTINUE.
public sealed partial class DailyMissionsScreenView
{
    [Authored] float rollUpDockGap = 48f, rollUpRowGap = 32f, cardGrowShare = 0.6f, cardGrowMax = 120f;
    [Authored] float rollUpGapGrowMax = 24f, headerDropShare = 0.35f;

    Vector2[] cardBase, cardHome;
    Vector2 weekBase;
    float cardHeight;

    void RememberBoard()
    {
        cardBase = [.. missionCards.Select(card => card.Rect.Position)];
        (cardHome, weekBase, cardHeight) = ([.. cardBase], weekCard.Rect.Position, missionCards[0].Rect.Height);
    }

    void PlaceBoard(bool rollUp)
    {
        if (!rollUp)
        {
            for (int i = 0; i < missionCards.Length; i++) PlaceCard(i, cardBase[i], cardHeight);
            weekCard.Rect.Position = weekBase;
            return;
        }

        // The free height is measured below ungrown rows, so these are laid out first; else growth
        // from an earlier showing would count as used room.
        ApplyRows(grow: 0f, gapGrow: 0f, drop: 0f);
        UiRect week = weekCard.Rect;
        float buttonTop = week.ScreenToLocal(continueButton.Node.Rect().ScreenRect.Max).Y;
        float free = MathF.Max(0f, week.Local.YMin - buttonTop - rollUpDockGap);

        // With three cards and free = 300, each card grows by min(120, 60) = 60, which leaves 120.
        // Four gaps take min(24, 30) = 24 each, which leaves 24, and the top drops by 24 + 0.35 *
        // 24 = 32.4.
        float grow = MathF.Min(cardGrowMax, free * cardGrowShare / missionCards.Length);
        free -= missionCards.Length * grow;
        float gapGrow = MathF.Min(rollUpGapGrowMax, free / (missionCards.Length + 1));
        free -= (missionCards.Length + 1) * gapGrow;
        ApplyRows(grow, gapGrow, drop: gapGrow + headerDropShare * free);
    }

    void ApplyRows(float grow, float gapGrow, float drop)
    {
        float top = cardBase[0].Y - drop, pitch = cardHeight + grow + rollUpRowGap + gapGrow;
        for (int i = 0; i < missionCards.Length; i++) PlaceCard(i, cardBase[i].WithY(top - pitch * i), cardHeight + grow);
        weekCard.Rect.Position = weekBase.WithY(top - pitch * missionCards.Length);
    }

    void PlaceCard(int index, Vector2 home, float height)
    {
        cardHome[index] = missionCards[index].Rect.Position = home;
        missionCards[index].Rect.Height = height;
    }
}
