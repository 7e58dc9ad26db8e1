namespace Vantor.Story;

/// <summary>The one thing that is unusual about an offer's conditions.</summary>
public enum SideTwist { Plain, Reverse, Rain, Night, Sunset }

/// <summary>Reads what a stored offer keeps as numbers and texts.</summary>
public static class SideOffers
{
    extension(SideWorkOffer offer)
    {
        public SideWorkKind Kind => (SideWorkKind)offer.kind;
        public bool IsJob => SideWork.IsJob(offer.Kind);
        public bool HasOpenAttempt => !string.IsNullOrEmpty(offer.attemptId);
        public bool HasFinishStage => !string.IsNullOrEmpty(offer.finishStageId);
        public bool IsOneWay => !string.IsNullOrEmpty(offer.placeA);
        public bool HotWindowEnded => offer.hot && StoryClock.NowUnixSeconds >= offer.hotEndsUtc;
        public TrackDefinition? Track => ContentRegistry.GetTrackById(offer.trackId);
    }
}
