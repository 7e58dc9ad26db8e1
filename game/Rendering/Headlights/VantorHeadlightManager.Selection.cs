/*
 * Decides which emitters hold the slots. Select drops lamps that went dark, scores the rest and
 * lets the best one without a slot challenge, round after round, until one is turned away.
 * TryAdmit seats a challenger in an empty slot or queues it behind the weakest lamp. The queued
 * lamp takes over in AdvanceFades, which Publish calls, once the seated one has faded to zero.
 */
namespace Vantor.Rendering;

public static partial class VantorHeadlightManager
{
    /// <summary>
    /// Each admission fills an empty Seated or an empty Pending, so four slots can take eight at
    /// most.
    /// </summary>
    const int SelectionRounds = 8;

    /// <summary>A place among the beams. While another headlight waits for it, the seated one fades out.</summary>
    struct Slot
    {
        /// <summary>
        /// Seated may be null while Pending is not, when the seated lamp went dark or left. Fade is
        /// then 0, and the next AdvanceFades seats the waiting one.
        /// </summary>
        [AllowNull] public VantorHeadlightEmitter Seated, Pending;
        public float Fade;
    }

    static readonly Slot[] slots = new Slot[MaxWorldHeadlights];

    static void Select()
    {
        var settings = VantorHeadlightSettings.Load();
        selectionDirty = false;
        // A rate of 15 gives a new choice about every 0.067 s; rates below 1 count as 1.
        nextSelectionTime = Time.UnscaledNow + 1f / MathF.Max(1f, settings.selectionRateHz);

        int inUse = Math.Clamp(settings.maxWorldHeadlights, 1, MaxWorldHeadlights);
        // Slots beyond the setting are emptied at once, without a fade.
        slots.AsSpan(inUse).Clear();
        foreach (ref Slot slot in slots.AsSpan())
        {
            if (slot.Seated is { IsIlluminating: false }) (slot.Seated, slot.Fade) = (null, 0f);
            if (slot.Pending is { IsIlluminating: false }) slot.Pending = null;
        }
        foreach (var emitter in emitters) emitter.Score = Score(emitter);
        // Challengers come best first, so when one is refused the rest would be too.
        for (int round = 0; round < SelectionRounds && BestChallenger() is { } challenger; round++)
            if (!TryAdmit(challenger, slots.AsSpan(0, inUse), MathF.Max(1f, settings.selectionHysteresis))) break;
    }

    /// <summary>Near and strong beams count most, and those aimed at the camera more than those aimed away.</summary>
    static float Score(VantorHeadlightEmitter emitter)
    {
        if (!emitter.IsIlluminating) return 0f;
        // Without a camera the distance is zero, and the score is just intensity times the
        // brightest channel.
        Vector3 toCamera = HasReferenceCamera ? ReferencePosition - emitter.Position : Vector3.Zero;
        float squared = toCamera.LengthSquared(), share = squared / Maths.Square(MathF.Max(0.01f, emitter.Range));
        if (share >= 1f) return 0f;

        // Falls smoothly to zero at the range. At 25 m with a range of 50, share is 0.25 and the
        // first factor 0.879; intensity 100 with a full channel gives 87.9 / 626, or 0.14.
        float score = Maths.Square(1f - share * share) * emitter.Intensity * emitter.LinearColor.MaxChannel / (squared + 1f);
        // So close to the lamp there is no usable direction to normalize.
        if (squared <= 0.0001f) return score;
        // Facing the camera keeps the whole score, side-on 0.625 of it, facing away a quarter.
        return score * Maths.Remap(Vector3.Dot(emitter.Forward, Vector3.Normalize(toCamera)), -1f, 1f, 0.25f, 1f);
    }

    static VantorHeadlightEmitter? BestChallenger()
    {
        VantorHeadlightEmitter? best = null;
        foreach (var emitter in emitters)
        {
            if (emitter.Score <= 0f || HoldsSlot(emitter)) continue;
            // The owner breaks ties because Unregister changes the list order.
            if (best == null || emitter.Score > best.Score || (emitter.Score == best.Score && emitter.OwnerId < best.OwnerId))
                best = emitter;
        }
        return best;
    }

    static bool HoldsSlot(VantorHeadlightEmitter emitter)
    {
        foreach (Slot slot in slots)
            if (slot.Seated == emitter || slot.Pending == emitter) return true;
        return false;
    }

    static bool TryAdmit(VantorHeadlightEmitter challenger, Span<Slot> open, float hysteresis)
    {
        int weakest = -1;
        for (int i = 0; i < open.Length; i++)
        {
            // A slot takes one replacement at a time.
            if (open[i].Pending != null) continue;
            if (open[i].Seated == null)
            {
                open[i] = new Slot { Seated = challenger };
                return true;
            }
            if (weakest < 0 || open[i].Seated.Score < open[weakest].Seated.Score) weakest = i;
        }
        // With a hysteresis of 1.25 and a weakest score of 0.4, the challenger needs more than
        // 0.5. This stops two similar lamps from trading places again and again.
        if (weakest < 0 || challenger.Score <= hysteresis * open[weakest].Seated.Score) return false;
        open[weakest].Pending = challenger;
        return true;
    }

    static void AdvanceFades(float step)
    {
        foreach (ref Slot slot in slots.AsSpan())
        {
            // Empty slots climb too, which does no harm because seating starts a fresh Slot at
            // Fade 0.
            slot.Fade = Maths.Clamp01(slot.Fade + (slot.Pending == null ? step : -step));
            // Clamping lands on exactly 0, so the comparison holds. A handover from full strength
            // takes two fade times, 0.24 s at 0.12 s each.
            if (slot is { Pending: not null, Fade: 0f }) slot = new Slot { Seated = slot.Pending };
        }
    }
}
