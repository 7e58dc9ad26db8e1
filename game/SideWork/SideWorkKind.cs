namespace Vantor.Story;

/// <summary>What a side offer asks for. The numbers stand in saves.</summary>
public enum SideWorkKind { Sprint = 0, Chase = 2, Delivery = 5, Collect, PartsRun, DriftBattle, PartsDelivery, CarPickup }

/// <summary>What an offer's card says about its rival.</summary>
public enum SideHistory { None, HeadToHead, Rematch, Visitor, FastestHere }
