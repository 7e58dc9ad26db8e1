/*
 * Gathers the placeholders of the stage into slots, each with a role that ResolveDisplay later
 * matches against the current situation. Authored roles come first, and only if there are none are
 * the child placeholders taken, all as Legacy.
 */
namespace Vantor.Places;

// The places where cars can stand, and whom each is meant for. If none is given a role, every placeholder shows the area's one car.
public sealed partial class MenuCarStage
{
    enum SlotRole { Legacy, PlayerWithOpponent, Opponent, PlayerOnly, ChasePlayer, ChaseRival }

    sealed record CarSlot(CarPlaceholder Place, SlotRole Role, int OpponentIndex = 0)
    {
        public List<PooledCar> Pool { get; } = [];
    }

    [Authored(Optional = true)] CarPlaceholder playerWithOpponentPlaceholder, opponentPlaceholder;
    [Authored(Optional = true)] CarPlaceholder playerOnlyPlaceholderA, playerOnlyPlaceholderB, chasePlayerPlaceholder;
    [Authored(Optional = true)] CarPlaceholder[] chaseRivalPlaceholders = [];

    List<CarSlot> _slots;

    List<CarSlot> CapturePlaceholderSlots()
    {
        // The order matters: a placeholder given twice keeps the role listed first here.
        List<CarSlot> assigned =
        [
            new(playerWithOpponentPlaceholder, SlotRole.PlayerWithOpponent),
            new(opponentPlaceholder, SlotRole.Opponent),
            new(playerOnlyPlaceholderA, SlotRole.PlayerOnly),
            new(playerOnlyPlaceholderB, SlotRole.PlayerOnly),
            new(chasePlayerPlaceholder, SlotRole.ChasePlayer),
            .. chaseRivalPlaceholders.Select((place, index) => new CarSlot(place, SlotRole.ChaseRival, index)),
        ];
        // Runs after the rivals have been numbered, so a gap shifts nobody: with the second of
        // three rival places empty, the third still shows opponent 2, counted from 0.
        assigned.RemoveAll(slot => slot.Place == null);
        List<CarSlot> captured = assigned.Count > 0
            ? [.. assigned.DistinctBy(slot => slot.Place)]
            : Node.FindAllInChildren<CarPlaceholder>().ConvertAll(place => new CarSlot(place, SlotRole.Legacy));
        string stage = $"MenuCarStage on '{Node.Name}'";
        // Can't fire for Legacy slots, as nothing was assigned then.
        if (captured.Count < assigned.Count)
            Log.Warning($"{stage} has the same placeholder assigned more than once. Only its first role will be used.");
        if (captured.Count == 0)
            Log.Warning($"{stage} found no placeholder children to use as pose slots: no display cars will be staged.");
        return captured;
    }
}
