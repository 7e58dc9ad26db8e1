namespace Vantor.Audio;

/// <summary>The nodes that sound services live on.</summary>
static class SoundHost
{
    /// <summary>A node that outlasts every scene.</summary>
    public static Node Create(string name)
    {
        var host = new Node(name);
        host.KeepAcrossScenes();
        return host;
    }

    /// <summary>Flat sources on one node, which sound on while the game is paused.</summary>
    public static AudioSource[] AddPool(Node host, int count, AudioMixerGroup? group) =>
        [.. Enumerable.Range(0, count).Select(_ => host.Add(new AudioSource { Group = group, IgnoreListenerPause = true }))];

    /// <summary>A flat source on a child node of its own, so that it can have filters.</summary>
    public static AudioSource AddVoice(Node host, string name, AudioMixerGroup? group, int priority) =>
        new Node(name, host).Add(new AudioSource { Group = group, Priority = priority });
}
