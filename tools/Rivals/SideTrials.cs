using Vantor.Story;

namespace Vantor.Tools;

/// <summary>Races of side work, as its board would offer them.</summary>
public static class SideTrials
{
    /// <param name="rival">Any number; each stands for another rival, and in a chase for ladder or pack.</param>
    public static RaceConfig Build(SideWorkKind kind, string trackId, string stageId, int tier, int rival, int losses = 0, string section = null)
    {
        ChaseRoutes.TryFor(trackId, stageId, out ChaseRoute route);
        var offer = new SideWorkOffer
        {
            id = $"{SideWork.IdPrefix}trial{rival}",
            kind = (int)kind,
            trackId = trackId,
            stageId = stageId,
            finishStageId = kind == SideWorkKind.Chase ? route?.FinishStageId : null,
            driftSection = section,
            tier = tier,
            losses = losses,
        };
        SideWork.Data.offers.Clear();
        SideWork.Data.offers.Add(offer);
        return SideWork.BuildConfig(SideWork.Definition(offer.id));
    }
}
