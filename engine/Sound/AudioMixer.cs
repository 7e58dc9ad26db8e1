using Vantor.Engine.Signal;

namespace Vantor.Engine;

/// <summary>The tree of groups that sources play into, and the rooms that its reverb can be. Everything ends in the limiter.</summary>
public sealed class AudioMixer : Asset
{
    /// <summary>Each after its parent and after the group that it sends to.</summary>
    public List<AudioMixerGroup> groups = [];

    /// <summary>The first is the room at the start.</summary>
    public List<AudioMixerSnapshot> snapshots = [];

    public AudioMixerGroup? FindGroup(string name) => groups.Find(group => group.name == name);

    public AudioMixerSnapshot? FindSnapshot(string name) => snapshots.Find(snapshot => snapshot.name == name);

    /// <summary>Moves an exposed parameter, in dB or Hz, within the next block. False if no group exposes it.</summary>
    public bool SetFloat(string parameter, float value) => AudioSystem.Use(this).Set(parameter, value);

    public void TransitionTo(AudioMixerSnapshot snapshot, float seconds) => AudioSystem.Use(this).TransitionTo(snapshot.Room, seconds);

    protected internal override void OnLoaded()
    {
        for (int i = 0; i < groups.Count; i++)
        {
            AudioMixerGroup group = groups[i];
            (group.Mixer, group.Index) = (this, i);
            foreach (string fed in new[] { group.parent, group.sendTo }.Where(name => name != ""))
            {
                if (groups.FindIndex(0, i, other => other.name == fed) < 0)
                    Log.Error($"[Sound] {this}: the group \"{fed}\" must be listed before \"{group.name}\", which feeds it.");
            }
        }
    }
}

public enum AudioGroupEffect { None, Leveller, Reverb, Widener }

/// <summary>One bus of a mixer. The parameters are the names under which the game may set its fader, low-pass and send.</summary>
public sealed class AudioMixerGroup
{
    public string name = "";
    public string parent = "";
    public AudioGroupEffect effect;
    public float decibels;    // a fixed gain, beside the fader
    public string volumeParameter = "";
    public string cutoffParameter = "";
    public string sendTo = "";
    public string sendParameter = "";

    internal AudioMixer? Mixer { get; set; }
    internal int Index { get; set; }
}

/// <summary>A room for the mixer's reverb.</summary>
public sealed class AudioMixerSnapshot
{
    public string name = "";
    public float seconds = 1f;
    public float dampingHz = 5000f;
    public float lowCutHz = 150f;
    public float tail = 1f;
    public Vector3 echoes;

    public Room Room => new(seconds, dampingHz, lowCutHz, tail, echoes.X, echoes.Y, echoes.Z);
}
