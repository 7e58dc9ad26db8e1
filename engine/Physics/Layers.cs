namespace Vantor.Engine;

/// <summary>The numbers of <see cref="Node.Layer"/> that have a meaning, and masks of them.</summary>
public static class Layers
{
    public const int Count = 32;

    public const int Default = 0;
    public const int IgnoreQueries = 2;
    public const int UI = 5;
    public const int Car = 6;
    public const int CarPreview = 7;
    public const int DrivingSurface = 8;
    public const int Wall = 9;
    public const int CarPhysics = 10;
    public const int CargoProxy = 11;
    public const int CameraBlock = 12;

    public const int AllMask = ~0;

    /// <summary>What a query looks at unless it is told otherwise.</summary>
    public const int QueryMask = ~(1 << IgnoreQueries);

    static readonly string[] Names =
    [
        nameof(Default), "", nameof(IgnoreQueries), "", "", nameof(UI), nameof(Car), nameof(CarPreview), nameof(DrivingSurface),
        nameof(Wall), nameof(CarPhysics), nameof(CargoProxy), nameof(CameraBlock),
    ];

    /// <summary>The layer of this name, or -1.</summary>
    public static int Find(string name) => name == "" ? -1 : Array.IndexOf(Names, name);

    public static int Mask(params ReadOnlySpan<int> layers)
    {
        int mask = 0;
        foreach (int layer in layers) mask |= layer is >= 0 and < Count ? 1 << layer : 0;
        return mask;
    }
}
