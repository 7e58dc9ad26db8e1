/*
 * Names the choices that lamp data is made of; the first member of each enum is 0, and so is what
 * an unassigned field holds, such as Front for CarLightIsland.location.
 */
namespace Vantor.Car.Effects;

public enum CarLightSignal { Position, LowBeam, HighBeam, Brake, Reverse, Turn, DaytimeRunning, Fog, Custom }

public enum CarLightLocation { Front, Rear }

public enum CarLightSide { Left, Center, Right }

public enum HeadlightBulb { Neutral, Halogen, Xenon }

public enum CarLightLensPattern { Smooth, ConcentricSteps, MatrixSquares, HorizontalRibs, VerticalRibs, DiamondCut, Honeycomb }

public enum CarLightUnwrapMode { Directional, Relaxed, Planar }

public enum CarLightGlowShapeType { Polygon, Circle, Ellipse, Rectangle, RoundedRectangle, Capsule, Donut, FullLens }

public enum CarLightGlowFillMode { Solid, HotCenter }
