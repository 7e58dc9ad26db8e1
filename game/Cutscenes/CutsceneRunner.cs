using Vantor.UI.Framework;

namespace Vantor.Cutscenes;

public enum CutsceneOutcome { Completed, Skipped, Failed }

/// <summary>Plays the game's cutscenes, one at a time.</summary>
public static class CutsceneRunner
{
    public const float MaxFrameSeconds = 0.1f;

    static CutsceneHost host;

    public static event Action<CutsceneDefinition> Started;

    /// <summary>Raised before the scene's own completion.</summary>
    public static event Action<CutsceneDefinition> Finished;

    /// <summary>A scene runs, or one of its wipes.</summary>
    public static bool IsActive => Host is { Running: true } or { Wiping: true };
    public static bool StagesWorld => Host is { Running: true, World: not null };
    public static bool HoldsMapReveal => Host is { HoldsMapReveal: true };
    public static float SkipProgress => Host?.SkipProgress ?? 0f;

    /// <summary>
    /// The scenes' clock. It ignores slow motion, stands while the player is away, and a long frame does not throw a scene ahead.
    /// </summary>
    public static float DeltaTime => Time.Held ? 0f : Math.Min(Time.UnscaledFrame, MaxFrameSeconds);

    internal static CutsceneHost? Host => host.OrNull();

    public static bool Play(CutsceneDefinition definition, Action? onComplete = null, ICutsceneWorld? world = null,
        Func<bool>? startHold = null) =>
        PlayWithOutcome(definition, _ => onComplete?.Invoke(), world, startHold);

    /// <summary>When it accepts, the completion is called exactly once. When it refuses, the caller ends its own world.</summary>
    /// <param name="startHold">The scene stands at its first frame until this answers false.</param>
    /// <param name="beforeStaging">Called just before the scene's own set is built.</param>
    public static bool PlayWithOutcome(CutsceneDefinition definition, Action<CutsceneOutcome> onFinished,
        ICutsceneWorld? world = null, Func<bool>? startHold = null, Action? beforeStaging = null)
    {
        if (!MayPlay(definition)) return false;
        MenuUIManager? menus = null;
        if (world == null && !string.IsNullOrEmpty(definition.StagingResourcePath))
        {
            menus = MenuNavigator.Instance.OrNull()?.Host.OrNull();
            if (definition.WipeIn && menus != null)
            {
                EnsureHost().BeginUnderWipe(definition, onFinished, menus, beforeStaging);
                return true;
            }
            beforeStaging?.Invoke();
            world = ArrivalCutsceneWorld.Create(definition.StagingResourcePath);
            if (world == null) return false;
        }
        EnsureHost().Begin(definition, world, onFinished, startHold, menus, raiseStarted: true);
        return true;
    }

    public static IEnumerator PlayAndWait(CutsceneDefinition definition, ICutsceneWorld? world = null, Func<bool>? startHold = null)
    {
        if (!Play(definition, null, world, startHold)) yield break;
        while (IsActive) yield return null;
    }

    public static void SkipCurrent() => Host?.RequestSkip();

    /// <summary>Ends the scene as skipped, without a wipe and without going where it would have led.</summary>
    public static void Abort() => Host?.End(skipped: true, allowWipe: false);

    internal static void RaiseStarted(CutsceneDefinition definition) => Started.Raise(definition);

    internal static void RaiseFinished(CutsceneDefinition definition) => Finished.Raise(definition);

    static bool MayPlay(CutsceneDefinition definition)
    {
        if (definition is not { Steps.Count: > 0 }) Log.Warning("[Cutscene] Definition is null or has no steps.");
        else if (IsActive) Log.Warning($"[Cutscene] '{host.Definition.Id}' is already playing; ignoring '{definition.Id}'.");
        else return true;
        return false;
    }

    static CutsceneHost EnsureHost()
    {
        if (Host != null) return host;
        var node = new Node("__CutsceneRunner");
        node.KeepAcrossScenes();
        return host = node.Add<CutsceneHost>();
    }
}
