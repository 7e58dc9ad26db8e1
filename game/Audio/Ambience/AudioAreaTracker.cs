/*
 * Turns the listener's place under cover into three mixer levels and a cutoff for the outside
 * world. About thirty times a second OnFrame calls Sample, which sets the targets; then, on each
 * frame, the garage may override them, the smoothed values glide towards them and the mixer is
 * written. The acoustic space is swapped only once the cars' echo has faded out. Everything runs
 * on unscaled time, so it goes on while the game is paused.
 */
using System.Text;
using Vantor.App;

namespace Vantor.Audio;

/// <summary>Makes covered stretches of road, and the garage, sound covered: the cars echo, and the world outside is shut out.</summary>
public sealed partial class AudioAreaTracker : Component
{
    const float WeightStartMetres = -6f, WeightFullMetres = 14f, CutoffFullMetres = 60f;
    const float OpenCutoffHz = 22000f, ClosedCutoffHz = 700f;
    const float OutsideDropDb = -12f, SendFullDb = -1f, SendOffDb = -80f, CarDryBoostDb = 1.5f;
    const float GarageRoomWeight = 0.4f, SnapshotSeconds = 0.3f;
    const float TickSeconds = 1f / 30f, WeightSmoothSeconds = 0.08f, CutoffSmoothSeconds = 0.15f;

    /// <summary>
    /// carWeight is the cars' echo and dips to 0 for a change of room; TunnelWeight, which shuts
    /// out the world, does not, so the outside stays quiet meanwhile.
    /// </summary>
    float nextSampleAt, carWeight, close;
    /// <summary>
    /// NaN fails the comparison in Write, so the first value is sent whatever it is.
    /// </summary>
    float writtenSend = float.NaN, writtenDry = float.NaN, writtenOutside = float.NaN;

    static AudioAreaTracker() => GameLoop.Resetting += ResetStatics;

    public static AudioAreaTracker? Instance { get; private set; }

    /// <summary>How far the world outside is shut out, 0 to 1.</summary>
    public static float TunnelWeight { get; private set; }
    public static float OutsideCutoffHz { get; private set; } = OpenCutoffHz;

    public AcousticSpace CurrentSpace { get; private set; }

    public static void Install() => StartupSceneGate.RunAfterBoot(InstallNow);

    public static void InstallNow() => Instance ??= SoundHost.Create("[AudioArea]").Add<AudioAreaTracker>();

    public static void ResetStatics() => (Instance, TunnelWeight, OutsideCutoffHz) = (null, 0f, OpenCutoffHz);

    public static float WeightAt(float depth) => Maths.SmoothRamp(WeightStartMetres, WeightFullMetres, depth);

    public static float CloseAt(float depth) => Maths.SmoothRamp(0f, CutoffFullMetres, depth);

    /// <summary>
    /// Falls by equal ratios and not by equal steps of hertz, as pitch is heard: halfway closed
    /// gives about 3900 Hz, not 11350.
    /// </summary>
    public static float CutoffFor(float close) => OpenCutoffHz * MathF.Pow(ClosedCutoffHz / OpenCutoffHz, Maths.Clamp01(close));

    /// <summary>
    /// A weight of 1 gives -1 dB, and 0.5 about -7 dB. Tiny weights go straight to the floor, which
    /// also keeps 0 out of the logarithm.
    /// </summary>
    public static float SendDbFor(float weight) =>
        weight <= 0.0002f ? SendOffDb : Math.Max(SendOffDb, 20f * MathF.Log10(weight) + SendFullDb);

    public void Describe(StringBuilder line)
    {
        if (spans.Count == 0) line.Append("no covered stretch");
        else line.Append($"{tunnelSpanCount} tunnels, {gallerySpanCount} galleries, {rangeSpanCount} ranges");
        line.Append(float.IsFinite(depth) ? $"; {depth:0.0} m inside" : "; outside");
        line.Append($"; tunnel {TunnelWeight:0.00}, car {carWeight:0.00}; {CurrentSpace}");
        if (wantedSpace != CurrentSpace) line.Append($" (wants {wantedSpace})");
        line.Append($"; send {writtenSend:0.0} dB, dry {writtenDry:0.0} dB, outside {writtenOutside:0.0} dB, {OutsideCutoffHz:0} Hz");
    }

    protected override void OnFrame()
    {
        if (Time.UnscaledNow >= nextSampleAt)
        {
            nextSampleAt = Time.UnscaledNow + TickSeconds;
            Sample();
        }
        bool inGarage = AmbienceController.GarageActive;
        // Must come after Sample, which would overwrite it. The garage gives the cars a room but
        // neither shuts out nor muffles the world outside.
        if (inGarage) (targetTunnel, targetClose, wantedSpace) = (0f, 0f, AcousticSpace.Garage);
        // While another space is wanted the echo aims at 0, and it rises again once CurrentSpace
        // has caught up. If TransitionTo returns false, the swap is tried again on the next frame.
        float wantedEcho = CurrentSpace != wantedSpace ? 0f : inGarage ? GarageRoomWeight : targetTunnel;
        TunnelWeight = Glide(TunnelWeight, targetTunnel, WeightSmoothSeconds);
        carWeight = Glide(carWeight, wantedEcho, WeightSmoothSeconds);
        close = Glide(close, targetClose, CutoffSmoothSeconds);
        OutsideCutoffHz = CutoffFor(close);

        // The room changes only while nothing is sent into it, so the echo waits for it.
        if (wantedSpace != CurrentSpace && carWeight <= 0.001f && AudioRouting.TransitionTo(wantedSpace, SnapshotSeconds))
            CurrentSpace = wantedSpace;
        Write("SpaceSend", SendDbFor(carWeight), 0.05f, ref writtenSend);
        Write("CarDry", CarDryBoostDb * carWeight, 0.01f, ref writtenDry);
        Write("OutsideVol", OutsideDropDb * TunnelWeight, 0.02f, ref writtenOutside);
    }

    static float Glide(float value, float target, float seconds)
    {
        // An exponential approach would never quite arrive, so the last 0.0005 is jumped.
        value = Smooth.Towards(value, target, 1f / seconds, Time.UnscaledFrame);
        return Math.Abs(target - value) < 0.0005f ? target : value;
    }

    /// <summary>
    /// Skips changes too small to matter. Without a mixer the argument is not evaluated, so written
    /// stays as it was and the value is still sent once there is one.
    /// </summary>
    static void Write(string parameter, float value, float leastChange, ref float written)
    {
        if (!(Math.Abs(value - written) < leastChange)) AudioRouting.Mixer?.SetFloat(parameter, written = value);
    }
}
