/*
 * Slides in a name plate for each car the intro camera turns to, and fades it out once no arrival
 * is filmed. Tick does all the timing in unscaled time and calls Introduce when the focus changes.
 */
using Vantor.Race;
using Vantor.Replay;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>Names the driver who is rolling up to the start, and his car.</summary>
public sealed class ArrivalCard : Component
{
    const float InSeconds = 0.35f, OutSeconds = 0.2f, Travel = 1080f, Margin = 70f;

    [Authored] OpacityGroup group;
    [Authored] UiRect plate;
    [Authored] Graphic accent;
    [Authored] Text nameLabel, carLabel;
    [Authored] Color playerColor = new(0.35f, 0.85f, 1f), rivalColor = new(1f, 0.29f, 0.36f);

    Node? introduced;
    float age;
    Vector2? home;

    /// <param name="filming">The arrivals are in the picture.</param>
    public void Tick(GameManager game, bool filming)
    {
        Node? arriving = filming ? game.IntroFocusTransform.OrNull() : null;
        // Only a change of focus fills the card; otherwise age would restart each frame and the
        // plate would never arrive.
        if (arriving != null && arriving != introduced) Introduce(game.IntroFocusCar);
        introduced = arriving;
        group.Alpha = arriving != null ? 1f : group.Alpha - Time.UnscaledFrame / OutSeconds;
        if (!(Node.Active = group.Alpha > 0f)) return;
        age += Time.UnscaledFrame;
        // Taken once, before the first move, since the next line overwrites the position it is
        // measured from.
        home ??= plate.Position;
        // Halfway through, at 0.175 s, the cubic gives 0.125, so the plate is still 135 units
        // short of home.
        plate.Position = home.Value - Vector2.UnitX * (Travel * Easing.InCubic(1f - age / InSeconds));
    }

    void Introduce(CarController_V2? car)
    {
        // A focus without a car matches no entrant and is named from the armed ghost.
        Entrant? entrant = RaceSession.Instance?.Entrants.FirstOrDefault(entrant => entrant.Car == car && car != null);
        nameLabel.Value = (entrant?.Name ?? GhostCar.ArmedGhostLabel).OrIfBlank("RIVAL").ToUpperInvariant();
        carLabel.Value = (car?.AppliedDefinition?.DisplayName ?? "GHOST").ToUpperInvariant();
        accent.Color = entrant is { IsPlayer: true } ? playerColor : rivalColor;
        plate.Width = MathF.Max(nameLabel.PreferredWidth, carLabel.PreferredWidth) + 2f * Margin;
        age = 0f;
    }
}
