namespace Vantor.App;

/// <summary>The steps of a player's first session. It only ever moves forward.</summary>
public enum OnboardingState { ChooseStarterCar, CompleteFirstDrive, ChooseDriverName, Complete }
