/*
 * Sets the stamp, badge, backdrop, hologram, picture offset and glow of a story card for one of
 * three states. It needs a SelectionCard on the same node. SetState writes these parts anew on
 * each call, so states may follow in any order; the glow's first colour is what it remembers
 * between calls.
 */
using Vantor.Rendering;

namespace Vantor.UI.Widgets;

public enum StoryBeatState { Completed, Next, Locked }

/// <summary>Dresses the selection card on its node as a beat of the story: done, next or still closed.</summary>
public sealed class StoryBeatCard : Component
{
    [Authored(Optional = true)] Node completedStamp, nextBadge;
    [Authored(Optional = true)] Graphic mysteryBackdrop;
    [Authored(Optional = true)] Y2KHologramGraphic mysteryHologram;
    [Authored(Optional = true)] Material nextGlowMaterial;
    [Authored] Color nextBackdropColor = new(0.93f, 0.42f, 0.1f), lockedBackdropColor = new(0.17f, 0.18f, 0.21f);
    [Authored] Color nextGlowColor = new(1f, 0.62f, 0.18f);
    [Authored] Vector2 silhouetteArtworkOffset = new(0f, -145f);

    Color? defaultGlowColor;

    public void SetState(StoryBeatState state, bool completedStampShown)
    {
        var card = Node.Get<SelectionCard>()!;
        (bool next, bool completed) = (state == StoryBeatState.Next, state == StoryBeatState.Completed);
        mysteryHologram?.Palette = Y2KHologramPalette.Shadow;
        mysteryHologram?.Enabled = next;
        card.ArtworkOffset = completed ? Vector2.Zero : silhouetteArtworkOffset;
        completedStamp?.Active = completed && completedStampShown;
        nextBadge?.Active = next;
        mysteryBackdrop?.Node.Active = !completed;
        mysteryBackdrop?.Color = next ? nextBackdropColor : lockedBackdropColor;

        if (card.GlowImage is not { } glow) return;
        // Read once, before the first recolouring, because later the glow may already carry the
        // colour for the next beat.
        defaultGlowColor ??= glow.Color;
        // Swaps the colour but keeps the glow's present alpha, so a change of state does not make
        // it jump in strength.
        glow.Color = (next ? nextGlowColor : defaultGlowColor.Value).WithAlpha(glow.Color.A);
        glow.Material = next ? nextGlowMaterial : null;
    }
}
