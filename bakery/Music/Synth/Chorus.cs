/*
 * Delays both sides by a slowly swinging time and blends the copies in place; blocks must come in
 * order, as the delay lines carry over.
 */
using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;

namespace Vantor.Bakery.Music;

/// <summary>A wandering copy on each side, moving against each other; or, as wow, one wandering copy alone.</summary>
public sealed class Chorus(Sound sound)
{
    readonly DelayLine left = new(Frames(.03)), right = new(Frames(.03));

    public void Process(Stereo block, int frame)
    {
        float Wander(int at) => Rate * (sound.wow > 0 ? sound.wow * .0016f : .002f) * (float)Math.Sin(Math.Tau * .55 * at / Rate);
        // The sine is taken only at the block's ends; a straight line joins them, and the next
        // block carries on from there.
        float wander = Wander(frame), change = (Wander(frame + block.Length) - wander) / block.Length;
        // The squares of dry and wet sum to 1 whatever the amount: at chorus 1 both are .71.
        var (dry, wet, centre, opposite) = sound.wow > 0
            ? (0f, 1f, .002f * Rate, 1)
            : (Cos(Atan(sound.chorus)), Sin(Atan(sound.chorus)), .011f * Rate, -1);
        for (int i = 0; i < block.Length; i++, wander += change)
        {
            left.Write(block.Left[i]);
            right.Write(block.Right[i]);
            block.Left[i] = dry * block.Left[i] + wet * left.Read(centre + wander);
            block.Right[i] = dry * block.Right[i] + wet * right.Read(centre + opposite * wander);
        }
    }
}
