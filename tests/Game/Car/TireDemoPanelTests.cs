/*
 * Works the tyre fitment panel by taps and a drag, and reads the result from the TireMeshSource it
 * targets. The steps of the one test build on each other: rest, new design and quality, wider
 * tyre, reset.
 */
using Vantor.Car.Look;

namespace Vantor.Tests.Car;

public sealed class TireDemoPanelTests : CanvasTest
{
    [Fact]
    public void ItsControlsFitTheTyreLiveAndBuildNothingWhileTheyRest()
    {
        var source = new Node("Tyre").Add<TireMeshSource>();
        var panel = Assets.Load<Template>("UI/Samples/TireFitment").Instantiate<TireDemoPanel>(Canvas.Node);
        panel.target = source;
        bool Says(string text) => panel.Node.FindAllInChildren<Text>().Exists(label => label.Value.Contains(text));
        GameLoop.AdvanceFor(0.2f);
        // After 0.2 seconds untouched the count is still 1, so the panel's frames cause no further
        // build.
        Assert.Equal((TireSpec.Default, 1), (source.Spec, source.BuildCount));
        Assert.True(Says("Tire width (mm): 225.0") && Says("Outside: 634.3 mm"));

        Tap(panel.Node.FindDescendant("nextDesign"));
        Tap(panel.Node.FindDescendant("nextQuality"));
        Assert.Equal((TireDesign.Street90, TireQuality.Garage), (source.Appearance.Design, source.Quality));
        Drag(Middle(panel.Node.FindInChildren<Slider>().Node), new Vector2(150f, 0f));
        // The slider starts at 225 mm, so 270 means a gain of at least 45 mm.
        Assert.InRange(source.Spec.SectionWidthMm, 270f, 325f);

        Tap(panel.Node.FindDescendant("reset"));
        Assert.Equal((TireSpec.Default, TireAppearance.Default), (source.Spec, source.Appearance));
    }
}
