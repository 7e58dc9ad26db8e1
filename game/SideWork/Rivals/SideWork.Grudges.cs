namespace Vantor.Story;

// A local who beats the player in a sprint comes back for a rematch. A grudge counts wins from the rival's side.
public static partial class SideWork
{
    const int GrudgeCap = 3;
    const int GrudgeWithinDraws = 2;

    static SideGrudge? GrudgeOf(SideWorkOffer offer) => offer.grudge ? Grudge(offer.rivalKey) : null;

    static SideGrudge? Grudge(string? rivalKey) => Ids.FirstWith(Data.grudges, rivalKey, grudge => grudge.rivalKey);

    static bool GrudgeOnMap(string rivalKey) => Data.offers.Exists(offer => offer.grudge && offer.rivalKey == rivalKey);

    static void NoteGrudge(SideWorkOffer offer)
    {
        if (offer is not { Kind: SideWorkKind.Sprint, regular: < 0, grudge: false, losses: 1 }) return;
        string key = offer.rivalKey.OrIfEmpty(offer.id);
        var rival = RivalGenerator.Create(key, 0, RaceConfigFactory.TierDifficulty(offer.tier));
        if (Grudge(key) != null || rival?.Car == null)
            return;
        if (Data.grudges.Count >= GrudgeCap) Data.grudges.RemoveAt(0);
        int pass = SideState.PassOf(offer.trackId);
        Data.grudges.Add(
            new() { rivalKey = key, carId = rival.Car.Id, arc = (int)rival.RaceArc, pass = pass, tier = offer.tier, wins = 1 });
    }

    static void NoteGrudgeResult(SideWorkOffer offer, bool won)
    {
        if (GrudgeOf(offer) is not { } grudge) return;
        grudge.raced = true;
        if (!won) grudge.wins++;
        else if (!offer.done) grudge.losses++;
    }

    /// <summary>The rematch that this sprint is to be, if any: one at a time, and at the second chance for certain.</summary>
    static SideGrudge? GrudgeFor(int pass, ref SideRng dice)
    {
        Data.grudges.RemoveAll(grudge => grudge.raced && !GrudgeOnMap(grudge.rivalKey));
        if (Data.offers.Exists(offer => offer.grudge)) return null;
        var waiting = Data.grudges.Find(grudge => grudge is { raced: false, carId.Length: > 0 } && grudge.pass == pass);
        if (waiting == null) return null;
        waiting.wait++;
        return waiting.wait >= GrudgeWithinDraws || dice.Next(2) == 0 ? waiting : null;
    }
}
