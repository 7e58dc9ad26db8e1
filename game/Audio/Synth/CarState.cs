namespace Vantor.Audio.Synth;

/// <summary>What the game tells a voice for each block. Speed is in metres a second.</summary>
public record struct CarState(float Rpm, float Throttle, float Pedal, float Clutch, float Speed, int Gear, bool Cut, bool Nitro);
