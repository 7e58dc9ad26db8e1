/*
 * Finds the mixer's groups and snapshots by the names stored in an asset. Current loads that asset
 * on first use and remembers the outcome, even a failure. The lookups all go through Mixer and
 * give null when the asset or its mixer is missing. A reset of the game loop forgets the asset, so
 * the next use loads it again.
 */
namespace Vantor.Audio;

public enum AcousticSpace { Stone, Panel, Gallery, Garage }

/// <summary>Which group of the mixer each kind of sound plays into, and which snapshot each space has; both by their names there.</summary>
public sealed class AudioRouting : Asset
{
    public const string ResourcePath = "AudioRouting";

    [AllowNull] static AudioRouting current;
    static bool loaded;

    public AudioMixer mixer;
    public string master, music, ambience, outside, inside, carMix, car, space, sfx, ui;
    public string snapshotStone, snapshotPanel, snapshotGallery, snapshotGarage;

    static AudioRouting() => GameLoop.Resetting += ResetStatics;

    public static AudioRouting? Current
    {
        get
        {
            if (loaded) return current;
            // Set before loading, so a missing asset is searched for and warned about only once
            // until the statics are reset.
            loaded = true;
            current = Assets.Load<AudioRouting>(ResourcePath);
            if (current == null) Log.Warning("[AudioRouting] AudioRouting is missing: voices fall back to the default output.");
            return current;
        }
    }

    public static AudioMixer? Mixer => Current?.mixer;
    /// <summary>
    /// Evaluating Mixer fills current first, and when it is null the argument is not evaluated at
    /// all. The lookups below rely on the same order.
    /// </summary>
    public static AudioMixerGroup? Master => Mixer?.FindGroup(current.master);
    public static AudioMixerGroup? Music => Mixer?.FindGroup(current.music);
    public static AudioMixerGroup? Ambience => Mixer?.FindGroup(current.ambience);
    public static AudioMixerGroup? Outside => Mixer?.FindGroup(current.outside);
    public static AudioMixerGroup? Inside => Mixer?.FindGroup(current.inside);
    public static AudioMixerGroup? CarMix => Mixer?.FindGroup(current.carMix);
    public static AudioMixerGroup? Car => Mixer?.FindGroup(current.car);
    public static AudioMixerGroup? Space => Mixer?.FindGroup(current.space);
    public static AudioMixerGroup? Sfx => Mixer?.FindGroup(current.sfx);
    public static AudioMixerGroup? Ui => Mixer?.FindGroup(current.ui);

    /// <summary>
    /// Stone, and any value not listed, gets the stone snapshot.
    /// </summary>
    public static AudioMixerSnapshot? SnapshotOf(AcousticSpace space) => Mixer?.FindSnapshot(space switch
    {
        AcousticSpace.Garage => current.snapshotGarage,
        AcousticSpace.Gallery => current.snapshotGallery,
        AcousticSpace.Panel => current.snapshotPanel,
        _ => current.snapshotStone,
    });

    /// <summary>
    /// Returns false and leaves the mix alone when the space has no snapshot.
    /// </summary>
    public static bool TransitionTo(AcousticSpace space, float seconds)
    {
        if (SnapshotOf(space) is not { } snapshot) return false;
        Mixer!.TransitionTo(snapshot, seconds);
        return true;
    }

    public static void ResetStatics() => (current, loaded) = (null, false);
}
