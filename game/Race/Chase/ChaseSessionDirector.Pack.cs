/*
 * Keeps the waiting cars of a pack in formation and supplies the next rival from among them.
 * SendOut fills the pack once, KeepPack steers it on each physics step of a chase, and
 * PromoteFromPack takes a car out after a catch. The car being fought is held in rival and not in
 * pack, so a swap exchanges the two.
 */
namespace Vantor.Race;

// Rivals that run together: the others wait at even gaps ahead of the one being fought.
public sealed partial class ChaseSessionDirector
{
    readonly List<ChaseCar> pack = new(4);

    void SpawnPack(float firstDistance)
    {
        // Starts at 2 because the first car is already out as the rival.
        for (int number = 2; number <= roster.Length; number++)
        {
            if (TakeFromRoster(number) is not { } member) continue;
            float distance = Wrap(firstDistance + settings.packGap * (number - 1));
            member.Launch(number, distance, player.ActualSpeed, settings.rendezvousCapResponse);
            pack.Add(member);
        }
    }

    void KeepPack()
    {
        for (int i = 0; i < pack.Count; i++)
        {
            if (!pack[i].Usable) continue;
            float lead = Gap(rival.Car, pack[i].Car);
            // No swap while a pass is being confirmed, since a swap would reset that timer.
            if (lead < -settings.packSwapBehind && passConfirmTimer <= 0f)
            {
                SwapWithPack(i);
                return;
            }
            // With the defaults, a first car 97 m ahead gets 3.6 m/s more, while one at 90 m would
            // get 12 and is held to 6.
            float correction = Maths.ClampSigned(settings.packGapGain * (settings.packGap * (i + 1) - lead), settings.packMaxCorrection);
            float speed = MathF.Max(settings.minimumRendezvousSpeed, rival.Car.ActualSpeed + correction);
            pack[i].CapSpeed(MathF.Min(speed, FatigueSpeedCap), settings.rendezvousCapResponse);
            pack[i].SetPower(FatiguePower);
        }
    }

    /// <summary>The player always fights the last car of the pack.</summary>
    void SwapWithPack(int index)
    {
        (ChaseCar last, pack[index]) = (pack[index], rival);
        PrepareRival(last);
        last.ClearSpeedCap();
        (duelCapped, passArmed, passConfirmTimer) = (false, true, 0f);
    }

    bool PromoteFromPack()
    {
        // The lead is signed, so a car already behind the player comes before those ahead.
        if (pack.Where(member => member.Usable).MinBy(member => Gap(player, member.Car)) is not { } nearest) return false;
        pack.Remove(nearest);
        PrepareRival(nearest);
        OpenRoadWindow();
        if (LogicalGap <= ChaseDuelPacer.MatchEndGap) BeginDuel();
        else State = ChaseState.RivalApproach;
        return true;
    }
}
