/*
 * Holds a player's identity, readiness and result, and moves them through messages in one fixed
 * field order shared by Write and Read.
 */
using Vantor.Online;

namespace Vantor.Multiplayer;

/// <summary>One of the two players of a race, as the host keeps them.</summary>
public record struct MultiplayerPlayerState
{
    /// <summary>
    /// The guest's lobby and identity requests use these widths too.
    /// </summary>
    public const int IdSize = 64, NameSize = 32;

    public ulong ClientId;
    public string PlayerId, DisplayName, CarId;
    /// <summary>
    /// In the results phase, Ready means that the player wants another race.
    /// </summary>
    public bool Ready, RaceReady;
    public MultiplayerRaceResult Result;
    /// <summary>
    /// Race time in seconds, set together with the Finished result.
    /// </summary>
    public double FinishTime;

    public readonly bool Finished => Result == MultiplayerRaceResult.Finished;

    public readonly void Write(MessageWriter message) => message
        .ULong(ClientId).Fixed(PlayerId, IdSize).Fixed(DisplayName, NameSize).Fixed(CarId, IdSize)
        .Bool(Ready).Bool(RaceReady).Byte((byte)Result).Double(FinishTime);

    public static MultiplayerPlayerState Read(ref MessageReader message) => new()
    {
        ClientId = message.ULong(),
        PlayerId = message.Fixed(IdSize),
        DisplayName = message.Fixed(NameSize),
        CarId = message.Fixed(IdSize),
        Ready = message.Bool(),
        RaceReady = message.Bool(),
        Result = (MultiplayerRaceResult)message.Byte(),
        FinishTime = message.Double(),
    };
}
