/*
 * Renders one take of a sound into a stereo buffer. Render picks a method by the sound's model,
 * then applies the shared high-pass, the dip and a short fade at the end. The pitched models write
 * raw waves into a buffer from Silence, and Shaped lays the attack, decay and sustain over it. The
 * release is left to the track, so that notes of different lengths can share a take. Pitch, cutoff
 * and envelope are worked out once per Chunk, so buffers have to be whole chunks long.
 */
using Vantor.Engine.Signal;
using static System.MathF;
using static Vantor.Bakery.Music.Synthesis;
using static Vantor.Engine.Signal.Dsp;

namespace Vantor.Bakery.Music;

/// <summary>All that makes one note sound unlike another of its part, but for its length. Equal takes are rendered once.</summary>
public readonly record struct Take(int Pitch, int From, float Force, int Variant);

/// <summary>Renders one take of one sound, held for this long; the track lets it go.</summary>
public sealed partial class Voice(Sound sound, Take take, float seconds, float stepSeconds)
{
    const int Chunk = 16;       // frames between new values of pitch, cutoff and envelope

    /// <summary>
    /// Equal takes get equal seeds and so render the same samples. The order of draws is part of
    /// the sound: an extra one changes all that follow.
    /// </summary>
    readonly Random random = new(take.Pitch * 31 + take.Variant * 7919 + (int)sound.model);

    public Stereo Render()
    {
        var output = sound.model switch
        {
            Model.Analog => Analog(),
            Model.Fm => Fm(),
            Model.String => Plucked(),
            Model.Piano => Piano(),
            Model.Kick => Kick(),
            Model.Snare => Snare(),
            Model.Clap => Clap(),
            Model.Metal => Metal(),
            _ => Riser(),
        };
        if (sound.highpass > 0) output.Apply(Biquad.HighPass(sound.highpass));
        // Dip is given as a positive number of dB to cut, hence the minus.
        if (sound.dip != 0) output.Apply(Biquad.Bell(sound.dipAt, .7f, -sound.dip));
        // A take may stop in mid-swing. This fade brings its last frame to 0, which avoids a
        // click.
        int fade = Frames(.004);
        foreach (var channel in output.Channels)
            for (int i = 0; i < fade; i++) channel[^(i + 1)] *= (float)i / fade;
        return output;
    }

    /// <summary>
    /// Rounds down to chunks and adds one, so even a length of 0 gives 16 frames, and 1 s gives
    /// 48016. Loops that step by Chunk rely on this.
    /// </summary>
    static Stereo Silence(float length) => new((Frames(length) / Chunk + 1) * Chunk);
    static float Time(int frame) => (float)frame / Rate;

    float HertzAt(float time)
    {
        // Starts at the pitch of From and closes in: from 60 to 64 the offset is -4 at first and
        // about -1.5 after one time constant. If both are equal there is no glide.
        float glide = (take.From - take.Pitch) * Exp(-time / (sound.legato > 0 ? sound.legato : .035f));
        // Vibrato is absent for the first .2 s and full at .5 s, so short notes stay straight.
        float vibrato = sound.vibrato * Math.Clamp((time - .2f) / .3f, 0, 1) * Sin(Tau * 5.6f * time);
        return Hertz(take.Pitch + glide + vibrato);
    }

    float Envelope(float time)
    {
        float fall = sound.sustain + (1 - sound.sustain) * Exp(-Max(0, time - sound.attack) / sound.decay);
        return Min(1, time / sound.attack) * fall;
    }

    /// <summary>
    /// Works in place and returns the same buffer. Gain runs in straight lines between envelope
    /// values, as steps at each chunk would buzz; each slope starts from the gain actually reached,
    /// so rounding does not build up.
    /// </summary>
    Stereo Shaped(Stereo output, float level = 1)
    {
        float gain = 0;
        for (int at = 0; at < output.Length; at += Chunk)
        {
            float change = (level * Envelope(Time(at + Chunk)) - gain) / Chunk;
            for (int i = at; i < at + Chunk; i++, gain += change)
                (output.Left[i], output.Right[i]) = (output.Left[i] * gain, output.Right[i] * gain);
        }
        return output;
    }

    /// <summary>
    /// Phase is changed while rendering; the other values stay fixed for the take.
    /// </summary>
    record struct Oscillator(Wavetable Table, float Ratio, float Left, float Right, uint Phase);

    Oscillator[] Oscillators()
    {
        var all = new List<Oscillator>();
        void Stack(int octave, int count, float gain)
        {
            // The higher of the two pitches picks the table, because a glide from above would
            // otherwise carry harmonics too high for the sample rate. With a sub, the main stack
            // leaves out its first harmonic, which the sub supplies.
            var table = Wavetable.For(sound.wave, Math.Max(take.Pitch, take.From) + 12 * octave, octave == 0 && sound.sub > 0 ? 2 : 1);
            for (int i = 0; i < count && gain > 0; i++)
            {
                float place = count == 1 ? 0 : 2f * i / (count - 1) - 1;
                // The curve keeps inner oscillators closer to the pitch: place .5 gets about .36
                // of the detune and place 1 gets all of it, give or take 12 %.
                float cents = sound.detune * place * (.45f + .55f * Abs(place)) * (1 + .12f * random.Signed());
                // Mirrored oscillators go to opposite sides, and each pair further in swaps sides,
                // so with five or more both ears hear flat and sharp ones.
                float side = place == 0 ? 0 : sound.width * Sign(place) * (Math.Min(i, count - 1 - i) % 2 == 0 ? 1 : -1);
                // A strong middle oscillator keeps the others from cancelling the note.
                float share = gain / Sqrt(count) * (place != 0 || count == 1 ? 1 : count > 3 ? 1.7f : 2.2f);
                // A single oscillator starts at phase 0, the same for each note; stacked ones
                // start at random, or they would all peak together.
                uint phase = count == 1 ? 0 : (uint)random.NextInt64();
                all.Add(new Oscillator(table, Pow(2, octave + cents / 1200), share * Sqrt(1 - side), share * Sqrt(1 + side), phase));
            }
        }
        Stack(0, sound.unison, 1);
        Stack(1, Math.Min(sound.unison, 3), sound.upper);
        Stack(-1, Math.Min(sound.unison, 3), sound.lower);
        return [.. all];
    }

    float CutoffAt(float time)
    {
        // With no sweepAttack the first branch is never taken, so nothing is divided by 0.
        float envelope = time < sound.sweepAttack ? time / sound.sweepAttack : Exp((sound.sweepAttack - time) / sound.sweepDecay);
        // Starts at 0 and peaks halfway through the period, so the wobble only opens the filter.
        float wobble = sound.wobble * (.5f - .5f * Cos(Tau * time / (sound.wobbleSteps * stepSeconds)));
        // All movements add up in octaves before the power is taken. With track .4, a note an
        // octave above middle C raises the cutoff by .4 octaves.
        return sound.cutoff * Pow(2, sound.track * (take.Pitch - 60) / 12 + sound.sweep * envelope * take.Force + wobble);
    }

    Stereo Analog()
    {
        var output = Silence(seconds);
        var oscillators = Oscillators();
        Filter left1 = new(), right1 = new(), left2 = new(), right2 = new();
        uint subPhase = 0;
        float heard = Tiny, expected = Tiny;
        // Unrelated oscillators add their energies, so this is the power the stack would have on
        // average.
        float power = oscillators.Sum(each => each.Table.Power * (each.Left * each.Left + each.Right * each.Right));
        for (int at = 0; at < output.Length; at += Chunk)
        {
            Span<float> left = output.Left.AsSpan(at, Chunk), right = output.Right.AsSpan(at, Chunk);
            float hertz = HertzAt(Time(at)), cutoff = CutoffAt(Time(at));
            foreach (ref var oscillator in oscillators.AsSpan())
            {
                var (table, ratio, toLeft, toRight, phase) = oscillator;
                uint step = Wavetable.PhaseStep(hertz * ratio);
                for (int i = 0; i < Chunk; i++, phase += step)
                {
                    float value = table.At(phase);
                    left[i] += value * toLeft;
                    right[i] += value * toRight;
                }
                // The loop worked on a copy, so the phase has to be stored for the next chunk to
                // join on without a jump.
                oscillator.Phase = phase;
            }
            float weight = Envelope(Time(at));
            // One frame per chunk is sampled before the filter and weighted by the envelope, so
            // the loud part of the note counts most.
            heard += weight * weight * (left[0] * left[0] + right[0] * right[0]);
            expected += weight * weight * power;
            left1.Sweep(cutoff, sound.resonance);
            right1.TuneLike(left1);
            if (sound.poles > 2) left2.Sweep(cutoff, .6f);
            right2.TuneLike(left2);
            uint subStep = Wavetable.PhaseStep(hertz);
            for (int i = 0; i < Chunk; i++)
            {
                float breath = sound.noise > 0 ? sound.noise * random.Signed() : 0;
                float l = left1.Low(left[i] + breath), r = right1.Low(right[i] + breath);
                if (sound.drive > 0) (l, r) = (Saturate(l * sound.drive), Saturate(r * sound.drive));
                // The second filter follows the saturation and so also softens the overtones that
                // drive adds.
                if (sound.poles > 2) (l, r) = (left2.Low(l), right2.Low(r));
                // Added after filter and drive, the sub stays a plain sine whatever they do, yet
                // it glides with the note.
                float sub = sound.sub > 0 ? sound.sub * Wavetable.Sine.At(subPhase += subStep) : 0;
                (left[i], right[i]) = (l + sub, r + sub);
            }
        }
        // Free-running oscillators add up or cancel by chance; without this, notes differ by 3 dB.
        return Shaped(output, sound.unison > 1 && sound.sub == 0 ? Sqrt(expected / heard) : 1);
    }

    Stereo Fm()
    {
        // Without sustain the note is rendered for at most 7 decays, where less than .001 is left.
        var output = Silence(Min(seconds, sound.sustain > 0 ? 60 : 7 * sound.decay));
        var sine = Wavetable.Sine;
        const float PhasePerRadian = 4294967296f / Tau;
        // High notes get less modulation: it keeps them sweet, and their side bands below half the sample rate.
        float scale = take.Force * Min(1.3f, Pow(2, (60 - take.Pitch) / 30f)), apart = Pow(2, sound.detune / 1200);
        // The tine fades out before its upper side band gets too high. At ratio 14, pitch 69
        // reaches 6600 Hz and keeps all of it, pitch 81 reaches 13200 and keeps .53, and pitch 93
        // has none.
        float tine = sound.tine * Math.Clamp((18000 - Hertz(take.Pitch) * (1 + sound.tineRatio)) / 9000, 0, 1);
        uint body = 0, bodyModulator = 0, ping = 0, pingModulator = 0;
        for (int at = 0; at < output.Length; at += Chunk)
        {
            float time = Time(at), hertz = HertzAt(time);
            // The modulation falls to a fifth rather than to 0, so a held note keeps some colour.
            float bodyDepth = PhasePerRadian * sound.index * scale * (.2f + .8f * Exp(-time / sound.indexDecay));
            float pingDepth = PhasePerRadian * tine * scale * Exp(-time / .09f);
            uint bodyStep = Wavetable.PhaseStep(hertz), bodyModulatorStep = Wavetable.PhaseStep(hertz * sound.ratio);
            uint pingStep = Wavetable.PhaseStep(hertz * apart), pingModulatorStep = Wavetable.PhaseStep(hertz * sound.tineRatio);
            for (int i = at; i < at + Chunk; i++)
            {
                // The offset can be negative. Going through long makes it wrap around the period,
                // which a direct cast from float to uint does not promise.
                float low = sine.At((body += bodyStep) + (uint)(long)(bodyDepth * sine.At(bodyModulator += bodyModulatorStep)));
                float high = .45f * sine.At((ping += pingStep) + (uint)(long)(pingDepth * sine.At(pingModulator += pingModulatorStep)));
                (output.Left[i], output.Right[i]) = (low + high * (1 - sound.width / 2), low + high * (1 + sound.width / 2));
            }
        }
        return Shaped(output);
    }

    /// <summary>A string plucked a seventh of the way along: its upper partials die first.</summary>
    Stereo Plucked()
    {
        var output = Silence(seconds);
        float hertz = Hertz(take.Pitch), place = .14f + .02f * random.Signed();
        // Stops below 12000 Hz or at 60 partials: pitch 69 gets 27.
        for (int n = 1; n * hertz < 12000 && n <= 60; n++)
        {
            // A softer pluck lowers the corner frequency, so force changes the brightness as well
            // as the loudness.
            float pickup = 1 / Sqrt(1 + Pow(n * hertz / (sound.cutoff * take.Force), 4));
            // A partial with a node at the plucked point gets almost nothing, near place 1/7 the
            // seventh. Ring time halves at 900 Hz and shrinks further above.
            AddPartial(output.Left, n * hertz, Sin(PI * n * place) / n * pickup, sound.hold / (1 + n * hertz / 900), 0);
        }
        output.Left.CopyTo(output.Right, 0);
        return Shaped(output);
    }

    /// <summary>Stiff strings, slightly out of tune with each other, with a quick and a slow decay and the thud of the hammer.</summary>
    Stereo Piano()
    {
        var output = Silence(seconds);
        float hertz = Hertz(take.Pitch), stiffness = .0003f * Pow(2, (take.Pitch - 60) / 14f);
        // Lower strings ring longer: two octaves down doubles the time.
        float ring = sound.hold * Pow(2, (60 - take.Pitch) / 24f);
        for (int n = 1; n <= 30; n++)
        {
            // Stiffness sharpens the upper partials: at pitch 60 the tenth lies about 1.5 % above
            // ten times the fundamental.
            float partial = n * hertz * Sqrt(1 + stiffness * (n * n - 1));
            float decay = ring / (1 + partial / 2200), phase = Tau * random.NextSingle();
            if (partial > 14000) break;
            // The sine weakens partials near the eighth, and the .25 keeps them from vanishing.
            // Force counts twice, so .6 lowers the corner to .36 of the cutoff.
            float gain = (.25f + Abs(Sin(PI * n / 8.3f))) / n / (1 + Pow(partial / (sound.cutoff * take.Force * take.Force), 2));
            foreach (var channel in output.Channels)
            {
                // This partial dies five times as fast as the detuned one below, which makes the
                // sharp start and the long tail. Separate draws for each channel give the width.
                AddPartial(channel, partial, gain * (1 + .3f * random.Signed()), decay / 5, phase);
                float secondString = partial * Pow(2, sound.detune * random.Signed() / 1200);
                AddPartial(channel, secondString, .55f * gain, decay, phase + .5f * random.Signed());
            }
        }
        // Eight partials between 150 and 1050 Hz, gone within a tenth of a second, make the thud.
        foreach (var channel in output.Channels)
            for (int knock = 0; knock < 8; knock++) AddPartial(channel, 150 + 900 * random.NextSingle(), .04f, .012f, 0);
        return Shaped(output);
    }
}
