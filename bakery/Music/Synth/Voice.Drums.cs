/*
 * Renders the drums and the riser, one method for each model that Render can choose. They begin
 * with noise from Noise and shape it in place, frame by frame, with sines and decays added on the
 * way. Their length comes from the sound's own decay or hold; only a riser without a hold lasts
 * for the voice's seconds. Noise and later draws share the voice's random generator, so changing
 * the number or order of draws changes the sound of a take.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;

namespace Vantor.Bakery.Music;

public sealed partial class Voice
{
    /// <summary>
    /// Stays at 1 through the hold, then falls to 1/e in each further decay.
    /// </summary>
    float Fall(float time) => Exp(-Max(0, time - sound.hold) / sound.decay);

    /// <summary>Filtered noise, partly the same on both sides.</summary>
    Stereo Noise(float length, float width, params Biquad[] filters)
    {
        var output = Silence(length);
        for (int i = 0; i < output.Length; i++)
        {
            // The side signal enters with opposite signs, so width 0 gives two equal channels.
            float middle = random.Signed(), side = width * random.Signed();
            (output.Left[i], output.Right[i]) = (middle + side, middle - side);
        }
        foreach (var filter in filters) output.Apply(filter);
        return output;
    }

    /// <summary>A sine that drops to its pitch, a beater's click, saturation. Also makes toms and booms.</summary>
    Stereo Kick()
    {
        // Width 0 makes both sides equal, so reading the left one is enough for the click. After 6
        // decays about .0025 of the body is left.
        var output = Noise(sound.hold + 6 * sound.decay, 0, Biquad.BandPass(sound.cutoff, .6f));
        double phase = 0;
        for (int i = 0; i < output.Length; i++)
        {
            float time = Time(i);
            // The phase is summed because the pitch moves. With hertz 50 and bend 2 the sine
            // starts at 50 * (1 + 2 * 4) = 450 Hz and settles at 50.
            phase += Tau * sound.hertz * (1 + sound.bend * (Exp(-time / sound.bendDecay) + 3 * Exp(-time / .003f))) / Rate;
            float body = (float)Math.Sin(phase) * Fall(time) * (.7f + .3f * Exp(-time / .03f));
            float click = output.Left[i] * sound.noise * take.Force * Exp(-time / .007f);
            // The click is added after the saturation, so drive thickens the body alone. The noise
            // in this frame is overwritten only after the click has used it.
            output.Left[i] = output.Right[i] = Saturate(body * sound.drive) + click;
        }
        return output;
    }

    /// <summary>Two modes of the skin, the wires, and a room that is cut off after a quarter of a second.</summary>
    Stereo Snare()
    {
        // The room closes at .32 s, so even a very short snare needs .34 s.
        float length = Max(6 * sound.decay, .34f);
        var output = Noise(length, .25f, Biquad.HighPass(700, .5f), Biquad.LowPass(sound.cutoff * take.Force, .6f));
        var room = Noise(length, .9f, Biquad.BandPass(1300, .35f), Biquad.LowPass(7000));
        float phase = 0;
        for (int i = 0; i < output.Length; i++)
        {
            float time = Time(i);
            phase += Tau * sound.hertz * (1 + .6f * Exp(-time / .008f)) / Rate;
            // The second mode takes its phase from the first, so it follows the same drop in
            // pitch.
            float skin = Sin(phase) * Exp(-time / (.7f * sound.decay)) + .45f * Sin(1.71f * phase) * Exp(-time / (.45f * sound.decay));
            float wires = sound.noise * (Fall(time) + Exp(-time / .006f));
            // The last factor is 1 until .25 s and reaches 0 at .32 s, which cuts the room off
            // while it still rings.
            float gate = sound.room * take.Force * Min(1, time / .015f) * Exp(-time / .22f) * Math.Clamp((.32f - time) / .07f, 0, 1);
            output.Left[i] = Saturate((skin + output.Left[i] * wires) * sound.drive) + room.Left[i] * gate;
            output.Right[i] = Saturate((skin + output.Right[i] * wires) * sound.drive) + room.Right[i] * gate;
        }
        return output;
    }

    Stereo Clap()
    {
        var output = Noise(.03f + 6 * sound.decay, sound.width,
            Biquad.BandPass(sound.hertz, .9f), Biquad.HighPass(500), Biquad.HighShelf(4000, 4));
        float apart = .009f + .001f * random.Signed();
        for (int i = 0; i < output.Length; i++)
        {
            // Three bursts start at 0, apart and twice apart. With .009 s between them, time .010
            // is .001 into the second burst and .020 is .002 into the third, which alone carries
            // the tail.
            float time = Time(i), since = time < 2 * apart ? time % apart : time - 2 * apart;
            float gain = 3 * (Exp(-since / .004f) + (time < 2 * apart ? 0 : .6f * Fall(since)));
            (output.Left[i], output.Right[i]) = (Saturate(output.Left[i] * gain), Saturate(output.Right[i] * gain));
        }
        return output;
    }

    /// <summary>A cloud of unrelated partials in hiss: hats, shaker, ride and crash.</summary>
    Stereo Metal()
    {
        const int Partials = 140;
        var output = Noise(5.5f * sound.decay + sound.attack, sound.width);
        // The fixed seed gives all takes the same set of partials, so variants sound like one
        // instrument; only phases and hiss differ.
        var cymbal = new Random(Partials);
        for (int n = 0; n < Partials && sound.noise < 1; n++)
        {
            // The power above 1 crowds the partials towards the low end, half of hertz, and thins
            // them out towards 16000.
            float hertz = sound.hertz * .5f + (16000 - sound.hertz * .5f) * Pow(cymbal.NextSingle(), 1.4f);
            float phase = Tau * random.NextSingle();
            // The hiss stays at full level here, so the mix is set by the partials' gain: noise .5
            // gives up to .14 each, and noise 1 skips them. Higher partials die sooner.
            float gain = .14f * (1 - sound.noise) / sound.noise * cymbal.NextSingle(), decay = sound.decay * 30000 / hertz;
            // Each channel draws its own phase offset, which spreads the partials across the
            // stereo width.
            foreach (var channel in output.Channels) AddPartial(channel, hertz, gain, decay, phase + 2 * sound.width * random.Signed());
        }
        for (int i = 0; i < output.Length; i++)
        {
            float time = Time(i), gain = Min(1, time / sound.attack) * (Fall(time) + .6f * Exp(-time / (sound.decay / 6)));
            (output.Left[i], output.Right[i]) = (output.Left[i] * gain, output.Right[i] * gain);
        }
        // Filtering comes last so that partials and hiss pass through the same band.
        output.Apply(Biquad.HighPass(sound.hertz));
        output.Apply(Biquad.LowPass(sound.cutoff, .55f));
        return output;
    }

    /// <summary>Noise through a band that climbs and swells until the next section; with a hold, it falls instead.</summary>
    Stereo Riser()
    {
        var output = Noise(sound.hold > 0 ? sound.hold : seconds, .8f);
        Filter left = new(), right = new();
        for (int i = 0; i < output.Length; i++)
        {
            float done = sound.hold > 0 ? Pow(1 - (float)i / output.Length, 1.5f) : (float)i / output.Length;
            // The band moves evenly in octaves: from 200 to 12800 Hz, the halfway point is 1600.
            if (i % Chunk == 0) left.Sweep(sound.hertz * Pow(sound.cutoff / sound.hertz, done), sound.resonance);
            right.TuneLike(left);
            // The last 30 ms fade out, since a riser is loudest just where it ends.
            float gain = sound.resonance * done * Min(1, Time(output.Length - i) / .03f);
            (output.Left[i], output.Right[i]) = (left.Band(output.Left[i]) * gain, right.Band(output.Right[i]) * gain);
        }
        return output;
    }
}
