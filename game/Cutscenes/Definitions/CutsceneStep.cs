using Vantor.Audio;

namespace Vantor.Cutscenes;

/// <summary>One step of a scene, in metres, degrees and seconds. A field that has a property is read through it.</summary>
public sealed partial class CutsceneStep
{
    public CutsceneStepKind kind;
    public bool withPrevious;    // runs beside the step before
    public float delay;    // from the group's start, or from its line
    public int atLine;    // waits for this line of the group's dialogue, counted from 1
    public string atLineId = "";    // the same by the line's id

    public DialogueDefinition dialogue;
    public float seconds = 1f;
    public CutsceneLocation location;
    public CutsceneActor actor;
    public bool lightsOn;

    public AudioClip clip;
    public float volume = 1f;
    public float leadSeconds;    // starts this much before its delay
    public CutsceneSoundRole soundRole;

    public CutsceneCarFx carFx;
    public int fxCount = 2;
    public float fxGap = 0.35f;

    public RadioSongDefinition song;
    public bool dropOut;
    public float fadeSeconds = 1.2f;
    public bool holdAcrossSteps = true;    // false: the radio returns when the conversation ends

    public CutsceneOverlayKind overlay;
    public float overlayAlpha = 0.7f, overlayIn = 0.06f, overlayHold = 0.3f, overlayOut = 0.25f;

    public float dimAlpha = 0.6f;
    public Color dimColor = Color.Black;
    public CutsceneEase dimEase;

    public float Delay => Math.Max(delay, 0f);
    public int AtLine => Math.Max(atLine, 0);
    public string AtLineId => atLineId ?? "";
    public bool HasLineBeat => atLine >= 1 || AtLineId != "";
    public float Seconds => Math.Max(seconds, 0f);
    public float Volume => Maths.Clamp01(volume);
    public float LeadSeconds => Math.Max(leadSeconds, 0f);
    public int FxCount => Math.Clamp(fxCount, 1, 4);
    public float FxGap => Math.Max(fxGap, 0f);
    public float FadeSeconds => Math.Max(fadeSeconds, 0f);
    public float OverlayAlpha => Maths.Clamp01(overlayAlpha);
    public float OverlayIn => Math.Max(overlayIn, 0f);
    public float OverlayHold => Math.Max(overlayHold, 0f);
    public float OverlayOut => Math.Max(overlayOut, 0f);
    public float DimAlpha => Maths.Clamp01(dimAlpha);

    public static CutsceneStep Of(CutsceneStepKind kind) => new() { kind = kind };

    /// <summary>The line that the step waits for, counted from 1. 0: none; -1: one that the dialogue does not have.</summary>
    public int ResolveLine(DialogueDefinition? groupDialogue)
    {
        if (AtLineId == "") return AtLine;
        int index = groupDialogue?.lines.FindIndex(line => line?.LocalizationId == atLineId) ?? -1;
        return index < 0 ? -1 : index + 1;
    }
}
