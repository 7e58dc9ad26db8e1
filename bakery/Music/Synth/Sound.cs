namespace Vantor.Bakery.Music;

public enum Model { Analog, Fm, String, Piano, Kick, Snare, Clap, Metal, Riser }

public enum Wave { Saw, Square, Pulse, Triangle, Organ, Choir, Sine }

/// <summary>An instrument and its place in the mix. The text names these fields. Decays are seconds to fall to 1/e.</summary>
public sealed record Sound
{
    public Model model;

    // Playing
    public int lowest = 55, voices = 4;             // the register and size of chords; the lowest root of a bass
    public float gate = .92f;                       // the share of a note's last step that is held
    public bool pedal;                              // a pattern's notes ring until the chord or the bar ends
    public float legato, strum, loose;              // seconds: glide between touching notes, between a chord's notes, of human timing

    // Loudness and pitch over a note
    public float attack = .003f, decay = .3f, sustain = 1, release = .08f;
    public float vibrato;                           // semitones; sets in on long notes

    // Analog: oscillators, then a low-pass filter
    public Wave wave;
    public int unison = 1;
    public float detune, width = .8f;               // cents of the outermost oscillator; 0 mono to 1 wide
    public float upper, lower, sub, noise;          // gains: an octave up, an octave down, a clean fundamental, breath
    public float cutoff = 16000, track = .4f, resonance = .7f;      // Hz at middle C; octaves an octave; Q
    public int poles = 2;
    public float sweep, sweepAttack, sweepDecay = .2f;              // octaves above the cutoff
    public float wobble, wobbleSteps = 4;           // octaves; period
    public float drive;

    // Fm: a body and a short, high tine
    public float ratio = 1, index = 1, indexDecay = .6f, tineRatio = 14, tine;

    // Drums
    public float hertz = 50, bend = 2, bendDecay = .025f, hold, room;

    // Mix; gains in dB
    public float level;                             // measured loudness against the other parts
    public float pan, scatter;                      // -1 to 1; notes alternate this far to both sides
    public float highpass, dip, dipAt = 1500;
    public float reverb = -90, echo = -90, duck;    // sends; how far the kick pushes the part down
    public float yield;                             // how far the part steps back while a tune plays
    public float amp;                               // 0 or the drive of a guitar's amplifier, about 3 to 30
    public float chorus, wow, sway;                 // 0 to 1: doubling, tape flutter, slow panning

    public bool IsDrum => model >= Model.Kick;

    public Sound With(string[] pairs)
    {
        var copy = this with { };
        for (int i = 0; i < pairs.Length; i += 2)
        {
            var field = typeof(Sound).GetField(pairs[i]) ?? throw new FormatException($"a sound has no {pairs[i]}");
            string text = pairs[i + 1];
            field.SetValue(copy, field.FieldType.IsEnum ? Enum.Parse(field.FieldType, text)
                : field.Name == nameof(lowest) ? Pitches.Parse(text) : Convert.ChangeType(text, field.FieldType));
        }
        return copy;
    }
}
