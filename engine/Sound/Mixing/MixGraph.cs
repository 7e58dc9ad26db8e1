using Vantor.Engine.Signal;

namespace Vantor.Engine;

/// <summary>An <see cref="AudioMixer"/> at work: one bus for each of its groups, and the room that the reverb is on its way to.</summary>
internal sealed class MixGraph
{
    const float BlockSeconds = AudioSystem.BlockFrames / (float)AudioSystem.SampleRate;

    readonly Bus[] buses;
    volatile Transition? wanted;
    Transition? running;
    Room room, leftRoom;
    float progress;

    public MixGraph(AudioMixer mixer)
    {
        Mixer = mixer;
        buses = [.. mixer.groups.Select(group => new Bus(group))];
        foreach (Bus bus in buses) (bus.Parent, bus.SendTarget) = (Named(bus.Group.parent), Named(bus.Group.sendTo));
        if (mixer.snapshots is [var first, ..]) SetRoom(first.Room);
    }

    public AudioMixer Mixer { get; }

    public float[]? InputOf(AudioMixerGroup? group) => group?.Mixer == Mixer ? buses[group.Index].Pairs : null;

    public bool Set(string parameter, float value)
    {
        bool known = false;
        foreach (Bus bus in buses) known |= bus.Set(parameter, value);
        return known;
    }

    public void TransitionTo(Room target, float seconds) => wanted = new Transition(target, seconds);

    public void Clear()
    {
        foreach (Bus bus in buses) Array.Clear(bus.Pairs);
    }

    // A group is listed after whatever it feeds, so going backwards every bus has all its input before it is passed on.
    public void MixInto(Span<float> output)
    {
        BlendRoom();
        for (int i = buses.Length - 1; i >= 0; i--) buses[i].PassOn(buses[i].Parent is { } parent ? parent.Pairs : output);
    }

    void BlendRoom()
    {
        if (!ReferenceEquals(wanted, running)) (running, leftRoom, progress) = (wanted, room, 0f);
        if (running == null || progress >= 1f) return;
        progress = Math.Min(1f, progress + BlockSeconds / Math.Max(running.Seconds, BlockSeconds));
        SetRoom(leftRoom.Towards(running.Room, progress));
    }

    void SetRoom(Room next)
    {
        room = next;
        foreach (Bus bus in buses) bus.Reverb?.Set(room);
    }

    Bus? Named(string name) => Array.Find(buses, bus => bus.Group.name == name);

    sealed record Transition(Room Room, float Seconds);
}
