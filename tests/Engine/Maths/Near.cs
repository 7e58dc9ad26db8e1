/*
 * Gives vector tests one tolerance check, which fails on NaN too because NaN <= within is false.
 */
namespace Vantor.Engine.Tests;

/// <summary>Compares vectors within a distance.</summary>
static class Near
{
    public static void Equal(Vector3 expected, Vector3 actual, float within = 1e-4f) =>
        Assert.True(Vector3.Distance(expected, actual) <= within, $"Expected {expected}, found {actual}.");
}
