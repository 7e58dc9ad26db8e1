using Vantor.Audio;
using Vantor.Rendering;

namespace Vantor.Cutscenes;

// What steps can ask for beside the cars and the camera: a freeze, speed lines, sounds and props.
public sealed partial class CutsceneHost
{
    readonly List<Node> props = [];
    float freezeLeft, freezeTimeScale = 1f;
    Image overlay;
    Node? snowfall;
    CutsceneStep? overlayStep;
    float overlayAge;
    AudioSource screech;

    public bool Frozen { get; private set; }

    public void BeginFreeze(float seconds)
    {
        if (seconds <= 0f) return;
        if (!Frozen) (freezeTimeScale, Time.Scale, Frozen) = (Time.Scale, 0f, true);
        Camera?.Hold(true);
        freezeLeft = Math.Max(freezeLeft, seconds);
    }

    public void ReleaseFreeze()
    {
        if (!Frozen) return;
        (Time.Scale, Frozen, freezeLeft) = (freezeTimeScale, false, 0f);
        Camera?.Hold(false);
    }

    public void ShowOverlay(CutsceneStep step)
    {
        bool snows = step.overlay == CutsceneOverlayKind.Snow;
        if (overlay == null || (snows ? Assets.Load<Sprite>(CutsceneFxSettings.Instance?.snow) : CutsceneFxSettings.Instance?.speedLines) is not { } picture)
        {
            Log.Warning($"[Cutscene] Overlay step in '{Definition.Id}' has no {(snows ? "snow" : "speed-lines")} sprite; skipping it.");
            return;
        }
        overlay.Sprite = picture;
        overlay.Enabled = true;
        overlayStep = step;
        overlayAge = 0f;
        overlay.Node.Get<AspectFit>()!.Aspect = picture.Size.X / Math.Max(picture.Size.Y, 1f);
        snowfall!.Active = snows;
        TickOverlay(0f);
    }

    public void SetScreech(float level)
    {
        if (level <= 0f || CutsceneFxSettings.Instance is not { tyreLoop: not null } settings)
        {
            screech.OrNull()?.Stop();
            return;
        }
        screech ??= Node.Add(new AudioSource { Loop = true, Clip = settings.tyreLoop, Group = AudioRouting.Car });
        screech.Volume = Maths.Clamp01(level) * settings.tyreLoopVolume;
        if (!screech.IsPlaying) screech.Play();
    }

    /// <summary>Each a little different: several in a row would sound like a machine.</summary>
    public static void PlayPopClip() => UIAudio.PlaySfxClip(CutsceneFxSettings.Instance?.popClip, pitch: Chance.Range(0.85f, 1.15f));

    /// <summary>Gives what is left of a frame's time after the freeze has taken its share.</summary>
    float TickFreeze(float dt)
    {
        if (!Frozen) return dt;
        freezeLeft -= dt;
        if (freezeLeft > 0f) return 0f;
        float beyond = -freezeLeft;
        ReleaseFreeze();
        return beyond;
    }

    void TickEffects(float dt)
    {
        TickOverlay(dt);
        TickJolt(dt);
    }

    void TickOverlay(float dt)
    {
        if (overlayStep is not { } step) return;
        overlayAge += dt;
        float fading = overlayAge - step.OverlayIn - step.OverlayHold;
        if (fading > step.OverlayOut) HideOverlay();
        else if (overlayAge < step.OverlayIn) overlay.Alpha = step.OverlayAlpha * overlayAge / step.OverlayIn;
        else overlay.Alpha = step.OverlayAlpha * (1f - Maths.InverseLerp(0f, step.OverlayOut, fading));
    }

    void HideOverlay()
    {
        overlayStep = null;
        overlay.OrNull()?.Enabled = false;
        snowfall.OrNull()?.Active = false;
    }

    // Where a scene begins there is often a cover, and none where it first needs them.
    void ReadEffects()
    {
        if (CutsceneFxSettings.Instance is { } settings && Definition.steps.Exists(step => step?.overlay == CutsceneOverlayKind.Snow))
            PictureUploads.Prepare(settings.snow);
    }

    void SpawnProps()
    {
        foreach (var prop in Definition.Props)
        {
            if (World != null && prop?.prefab != null && TryPlace(prop, out Vector3 point, out Vector3 forward))
                props.Add(prop.prefab.Instantiate(CutscenePoseRules.SnapToDrivingSurface(point),
                    Turn.Look(CutscenePoseRules.Flat(forward))));
        }
    }

    bool TryPlace(CutsceneProp prop, out Vector3 point, out Vector3 forward)
    {
        if (!string.IsNullOrEmpty(prop.site)) return World.TrySitePose(prop.site, prop.siteSpot, prop.siteHeading, out point, out forward);
        bool onRoad = World.TryRoadFrame(prop.along, out point, out Vector3 tangent, out Vector3 right, out _);
        point += right * prop.lateral;
        forward = Turn.AboutUp(prop.heading) * tangent;
        return onRoad;
    }

    void ClearSceneEffects()
    {
        HideOverlay();
        SetScreech(0f);
        joltCar = null;
        foreach (Node prop in props) prop.OrNull()?.Destroy();
        props.Clear();
    }

    void ReleaseEffects()
    {
        ReleaseFreeze();
        ClearSceneEffects();
        RadioController.Instance.OrNull()?.ReleaseCutsceneSong(0f);
    }
}
