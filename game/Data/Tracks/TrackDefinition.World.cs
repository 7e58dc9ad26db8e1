/*
 * Links a track to its level through levelKey; an empty key spawns nothing.
 */
using Vantor.Track;

namespace Vantor.Data;

public sealed partial class TrackDefinition
{
    public bool HasWorld => LevelTrack.Exists(levelKey);

    public RaceTrack? Spawn(Node? parent = null) => string.IsNullOrEmpty(levelKey) ? null : LevelTrack.Spawn(levelKey, parent);
}
