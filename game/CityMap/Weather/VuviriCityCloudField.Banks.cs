/*
 * Draws each bank's traits from a seeded generator and takes the banks through a cycle of whole,
 * parting, apart and joining. DrawBanks fills state, Advance moves one bank's timer, phase and
 * angle by a time step, and SplitOf turns phase and timer into a spread from 0 to 1. Drawing goes
 * in a fixed order, so the same seed and settings give the same banks.
 */
namespace Vantor.CityMap;

// A bank is two or three clouds that now and then drift apart and join again.
public sealed partial class VuviriCityCloudField
{
    const int MaxLobes = 3;

    /// <summary>
    /// Needs MaxLobes entries. The first lobe stays in the middle, and the other two go to opposite
    /// sides.
    /// </summary>
    static readonly (float Offset, float AwayShare)[] LobePlaces = [(0f, 0f), (0.55f, 1f), (-0.44f, -0.8f)];

    [Authored] int banks = 30, seed = 20261008;
    [Authored] float hazeFrom = 0.55f, outwardBias = 0.5f, ringInner = 450f, ringOuter = 2600f, altitudeSpread = 220f;
    [Authored] Vector2 sizeAcrossRing = new(0.8f, 1.6f), lobeScale = new(40f, 70f);
    [Authored] Vector2 orbitSpeed = new(0.0015f, 0.004f);    // radians a second
    [Authored] Vector2 splitEvery = new(16f, 40f);
    [Authored] float splitSeconds = 7f, apartSeconds = 6f;

    Bank[] state;
    Xorshift chance;

    enum Phase { Whole, Parting, Apart, Joining }

    void DrawBanks()
    {
        chance = new Xorshift((uint)seed);
        state = [.. Enumerable.Range(0, banks).Select(DrawBank)];
    }

    Bank DrawBank(int index)
    {
        float Draw(Vector2 range) => chance.Range(range.X, range.Y);
        // Each bank starts within the first 70 percent of its own slice of the circle. Of 30
        // banks, number 3 with a draw of 0.5 starts at 3.35 / 30 of a turn, about 40 degrees.
        var bank = new Bank { Angle = (index + 0.7f * chance.Next01()) / banks * Maths.Tau };
        bank.Orbit = Draw(orbitSpeed) * (chance.Next01() < 0.5f ? -1f : 1f);
        // An exponent below 1 pushes banks outward: a draw of 0.25 becomes 0.5, a radius offset of
        // 1525, which is still short of the haze at 0.55.
        float outward = MathF.Pow(chance.Next01(), outwardBias);
        (bank.RadiusOffset, bank.Haze) = (Maths.Lerp(ringInner, ringOuter, outward), hazeMaterial != null && outward >= hazeFrom);
        bank.Height = altitudeSpread * chance.Next01();
        bank.SwayPhase = new Vector2(chance.Next01(), chance.Next01()) * Maths.Tau;
        bank.SwayRate = new Vector2(chance.Range(0.05f, 0.11f), chance.Range(0.04f, 0.1f));
        // The first wait lies between 2 and 42 seconds, so the banks don't all part together.
        bank.Timer = Draw(splitEvery) * chance.Next01() + 2f;
        bank.Lobes = new Lobe[chance.Next01() < 0.45f ? MaxLobes : 2];
        float size = Draw(lobeScale) * Maths.Lerp(sizeAcrossRing.X, sizeAcrossRing.Y, outward);
        bank.Away = Direction(Maths.Tau * chance.Next01());
        for (int i = 0; i < bank.Lobes.Length; i++)
        {
            int mesh = chance.Range(0, meshes.Length);
            float scale = i == 0 ? size : size * chance.Range(0.6f, 0.95f);
            bank.Lobes[i] = new Lobe(mesh, LobePlaces[i].Offset * size, scale, 360f * chance.Next01(), LobePlaces[i].AwayShare);
        }
        return bank;
    }

    void Advance(Bank bank, float dt)
    {
        // Whole counts down to the next split, the other phases count up from 0. On joining, the
        // next wait comes from clock and angle, not from the generator: a repeat value of 0.5
        // gives 28 seconds.
        bank.Timer += bank.Phase == Phase.Whole ? -dt : dt;
        (bank.Phase, bank.Timer) = bank.Phase switch
        {
            Phase.Whole when bank.Timer <= 0f => (Phase.Parting, 0f),
            Phase.Parting when bank.Timer >= splitSeconds => (Phase.Apart, 0f),
            Phase.Apart when bank.Timer >= apartSeconds => (Phase.Joining, 0f),
            Phase.Joining when bank.Timer >= splitSeconds =>
                (Phase.Whole, Maths.Lerp(splitEvery.X, splitEvery.Y, Maths.Repeat(clock * 0.137f + bank.Angle, 1f))),
            _ => (bank.Phase, bank.Timer),
        };
        bank.Angle += bank.Orbit * dt;
    }

    /// <summary>
    /// Joining mirrors parting, so the spread meets 1 and 0 at the changes of phase and the lobes
    /// don't jump.
    /// </summary>
    float SplitOf(Bank bank) => bank.Phase switch
    {
        Phase.Parting => Maths.SmoothRamp(0f, splitSeconds, bank.Timer),
        Phase.Apart => 1f,
        Phase.Joining => 1f - Maths.SmoothRamp(0f, splitSeconds, bank.Timer),
        _ => 0f,
    };

    sealed class Bank
    {
        public float Angle, Orbit, RadiusOffset, Height, Timer;
        public Vector2 SwayPhase, SwayRate, Away;
        public bool Haze;
        public Phase Phase;
        public Lobe[] Lobes;
    }

    /// <param name="Offset">From the bank's middle, in the direction in which it parts.</param>
    readonly record struct Lobe(int Mesh, float Offset, float Scale, float Yaw, float AwayShare);
}
