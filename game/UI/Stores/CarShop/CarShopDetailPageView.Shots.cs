/*
 * Runs the photo strip of a car's page. OnBind wires the thumbnails through BuildShot, and
 * AcquireShots hands them the listing's angles each time the page is filled. A click sets
 * `selected` and recolours the frames; a thumbnail that reports a change while selected passes its
 * new picture on to the large photo.
 */
using Vantor.Car.Preview;

namespace Vantor.UI.Stores;

// The thumbnails hold the pictures; the large photo shows the chosen one's.
public sealed partial class CarShopDetailPageView
{
    static readonly Color FrameColor = new(0.84f, 0.86f, 0.89f), SelColor = new(0.84f, 0.15f, 0.12f);

    [Authored] ShopPhoto heroPhoto;
    [Authored] Shot[] shots = [];

    int selected;

    public void Select(int index)
    {
        // An index outside the array gives null, and a spare thumbnail has no valid request; both
        // leave the old selection standing.
        if (shots.ElementAtOrDefault(index) is not { thumbPhoto.Request.IsValid: true }) return;
        selected = index;
        foreach (Shot shot in shots) shot.thumbWrap.Color = shot == shots[index] ? SelColor : FrameColor;
        ShowSelectedInHero();
    }

    public void SharpenPhotos()
    {
        foreach (Shot shot in shots) shot.thumbPhoto.Sharpen(heroPhoto.Detail);
    }

    void BuildShot(int index)
    {
        BindButton(shots[index].thumbWrap.Node.Get<Button>(), () => Select(index));
        shots[index].thumbPhoto.Changed += () =>
        {
            if (index == selected) ShowSelectedInHero();
        };
    }

    void AcquireShots()
    {
        Layouts.RebuildNow(Node);
        heroPhoto.Assign(listing.baseRequest);
        // A listing without angles still gets one picture. With four thumbnails and two angles,
        // the third and fourth are hidden and given a default request.
        IReadOnlyList<CarPreviewAngle> angles = listing.angles is { Count: > 0 } ? listing.angles : [CarPreviewAngle.Default];
        for (int i = 0; i < shots.Length; i++)
        {
            shots[i].thumbWrap.Node.Active = i < angles.Count;
            shots[i].thumbPhoto.Assign(i < angles.Count ? listing.baseRequest.WithAngle(angles[i]) : default);
            shots[i].thumbPhoto.Acquire(heroPhoto.Detail);
        }
        Select(0);
    }

    void ReleasePreviews()
    {
        foreach (Shot shot in shots) shot.thumbPhoto.Release();
    }

    void ShowSelectedInHero() => heroPhoto.Mirror(shots[selected].thumbPhoto);

    /// <summary>A thumbnail, and the frame round it that marks the chosen one.</summary>
    public sealed class Shot
    {
        public Graphic thumbWrap;
        public ShopPhoto thumbPhoto;
    }
}
