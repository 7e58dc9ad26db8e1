/*
 * Edits the selected part: its measures, finish, colours, light, twin, copy and removal.
 * BindEditing wires the controls, and most of them build a changed version of Selected and hand it
 * to Replace. Mirror, Duplicate and Delete alter the State themselves and then call Changed.
 * SyncDock goes the other way and writes the selection into the controls. Twins are tied by a
 * shared MirrorLink number, where 0 means no twin.
 */
using System.Globalization;
using Vantor.Audio;
using Vantor.Car;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// What can be done to the part that is selected.
public sealed partial class GarageFabricationPanel
{
    /// <summary>
    /// Paired with the swatches by position, so a new colour also needs a swatch in the same place;
    /// Zip leaves out whatever has no counterpart.
    /// </summary>
    static readonly PaintColor[] Paints =
    [
        Paint("white", 0xF2F4F8), Paint("silver", 0xA9B1BC), Paint("gunmetal", 0x444B56), Paint("black", 0x14161A), Paint("red", 0xE0261E),
        Paint("orange", 0xF57A1C), Paint("yellow", 0xFFCC2A), Paint("green", 0x2FA45A), Paint("blue", 0x2A62D8), Paint("violet", 0x8A4BE0),
    ];

    /// <summary>
    /// Looked up by the number of the field, so the order has to follow FabricationField, and a
    /// chip beyond the last name would throw.
    /// </summary>
    static readonly (string Key, string English)[] FieldNames =
    [
        (LocKey.UiGarageFabricationModeTurn, "TURN"), (LocKey.UiGarageFabricationModeSize, "SIZE"),
        (LocKey.UiGarageFabricationModeWidth, "WIDTH"), (LocKey.UiGarageFabricationModeLength, "LENGTH"),
        (LocKey.UiGarageFabricationModeHeight, "HEIGHT"), (LocKey.UiGarageFabricationModeExtra, "EXTRA"),
        (LocKey.UiGarageFabricationModeTilt, "TILT"), (LocKey.UiGarageFabricationModeLift, "LIFT"),
    ];

    /// <summary>
    /// The same holds here for FabricationFinish: the position is the value that a chip gives to
    /// the part.
    /// </summary>
    static readonly (string Key, string English)[] FinishNames =
    [
        (LocKey.UiGarageFabricationFinishBody, "BODY"), (LocKey.UiGarageFabricationFinishGloss, "GLOSS"),
        (LocKey.UiGarageFabricationFinishMatte, "MATTE"), (LocKey.UiGarageFabricationFinishMetal, "METAL"),
        (LocKey.UiGarageFabricationFinishChrome, "CHROME"),
    ];

    // Both in the order of their enumerations.
    [Authored] ChoiceChip[] fieldChips = [], finishChips = [];
    [Authored] ColourChoice[] swatches = [];
    [Authored] Slider valueSlider;
    [Authored] Text valueLabel, lightLabel, mirrorLabel;
    [Authored] Button lightButton, mirrorButton, copyButton, deleteButton;
    [Authored] ChoiceChip lensChip;

    FabricationField field;
    /// <summary>
    /// While true, the swatches colour the lens and not the part itself. SyncDock turns it off for
    /// anything but a lamp.
    /// </summary>
    bool paintLens;

    static PaintColor Paint(string id, uint rgb) => new(id, id, Color.FromRgb(rgb));

    void BindEditing()
    {
        // Each pass has its own index, so every handler keeps the number of its own chip.
        foreach (var (index, chip) in fieldChips.Index()) chip.BindWithSound(_ => SetField((FabricationField)index));
        foreach (var (index, chip) in finishChips.Index()) chip.BindWithSound(_ => Replace(Selected with { Finish = (FabricationFinish)index }));
        foreach (var (swatch, paint) in swatches.Zip(Paints)) Wire(swatch.Button, () => Paint(paint.Color));
        lensChip.BindWithSound(_ => ToggleLensPaint());
        Wire(lightButton, CycleLight);
        Wire(mirrorButton, Mirror);
        Wire(copyButton, Duplicate);
        Wire(deleteButton, Delete);
        UIAudio.AddSliderSound(valueSlider);
        valueSlider.Changed += SetValue;
    }

    void SetField(FabricationField wanted)
    {
        // Only a wish: SyncDock moves on to another field if the part does not offer this one.
        field = wanted;
        SyncDock();
    }

    void ToggleLensPaint()
    {
        paintLens = !paintLens;
        SyncDock();
    }

    void SetValue(float value)
    {
        if (selected == None) return;
        // Set takes its target by ref, which a property cannot be, so the work is done on a local
        // and handed back through Replace.
        FabricationObject changed = Selected;
        FabricationEditing.Set(ref changed, field, value);
        Replace(changed);
    }

    void Paint(Color colour)
    {
        FabricationObject changed = Selected;
        FabricationEditing.Paint(ref changed, colour, paintLens);
        Replace(changed);
    }

    /// <summary>
    /// Steps through the values 0 to 3 and round again: from 3, (3 + 1) % 4 gives 0.
    /// </summary>
    void CycleLight() => Replace(Selected with { Light = (FabricationLightChannel)(((int)Selected.Light + 1) % 4) });

    /// <summary>Gives the part a twin across the car, or parts the two.</summary>
    void Mirror()
    {
        // Looked up before either link is cleared, since the link is what ties the two together.
        int partner = FabricationEditing.Partner(State, selected);
        if (Selected.MirrorLink != 0)
        {
            // Both parts stay on the car and can from now on be edited apart.
            Unlink(partner);
            Unlink(selected);
            Changed();
        }
        else if (!FabricationEditing.HasRoom(State, FabricationCatalog.Instance, SelectedPart, out _)) SayBudget();
        else if (!FabricationEditing.TryMirrorAnchor(Runtime, Stage.DecalRenderer, selected, out FabricationObject twin))
            Say(Text(LocKey.UiGarageFabricationHintNoMirror, "NOTHING TO MIRROR ONTO THERE"));
        else if (FabricationEditing.FreeLink(State) is var link && TryAdd(twin with { MirrorLink = link }))
        {
            // The twin goes in first, and the selected part takes the link only if that worked, so
            // a refused twin leaves no link without a partner.
            State.Replace(selected, Selected with { MirrorLink = link });
            hint = null;
            Changed();
        }
    }

    void Duplicate()
    {
        if (SelectedPart is not { } part || !FabricationEditing.HasRoom(State, FabricationCatalog.Instance, part, out _))
        {
            SayBudget();
            return;
        }
        // A copy that kept the link would be a third part under one number, so it starts without a
        // twin.
        if (!TryAdd(Selected with { MirrorLink = 0 })) return;
        // The new part stands last: with 5 parts after adding, it is number 4.
        selected = State.Count - 1;
        hint = Text(LocKey.UiGarageFabricationHintCopy, "COPY MADE - DRAG THE HANDLE TO MOVE IT");
        Changed();
    }

    void Delete()
    {
        // The twin stays on the car but loses its link. This has to come before RemoveAt, because
        // Partner needs the selected part still in the state and the removal can shift the numbers
        // after it.
        Unlink(FabricationEditing.Partner(State, selected));
        State.RemoveAt(selected);
        (selected, hint) = (None, null);
        Changed();
    }

    void Unlink(int index)
    {
        // A negative index means there is no partner, and nothing is done.
        if (index >= 0) State.Replace(index, State[index] with { MirrorLink = 0 });
    }

    void SyncDock()
    {
        FabricationPartDefinition? part = SelectedPart;
        bool isShape = part is { IsAuthored: false }, isLamp = part is { IsLamp: true };
        // Shapes have width to extra, and other parts have one size. A field that the new
        // selection lacks is swapped here, before the slider asks for its range: Height falls back
        // to Turn on an authored part, and Size becomes Width on a shape. With no part selected,
        // the rule for authored parts applies.
        if (!isShape && field is >= FabricationField.Width and <= FabricationField.Extra) field = FabricationField.Turn;
        if (isShape && field == FabricationField.Size) field = FabricationField.Width;
        foreach (var (index, chip) in fieldChips.Index())
        {
            var offered = (FabricationField)index;
            chip.Node.Active = offered switch
            {
                FabricationField.Size => !isShape,
                >= FabricationField.Width and <= FabricationField.Extra => isShape,
                _ => true,
            };
            chip.SetLabel(Text(FieldNames[index].Key, FieldNames[index].English));
            chip.SetOn(offered == field);
        }
        foreach (var (index, chip) in finishChips.Index())
        {
            chip.SetLabel(Text(FinishNames[index].Key, FinishNames[index].English));
            chip.SetOn((int)Selected.Finish == index);
        }

        // Without this, the choice made on a lamp would carry over to a part that has no lens.
        paintLens &= isLamp;
        lightButton.Node.Active = lensChip.Node.Active = isLamp;
        lensChip.SetOn(paintLens);
        lightLabel.Value = Selected.Light switch
        {
            FabricationLightChannel.Always => Text(LocKey.UiGarageFabricationLightAlways, "LIGHT: ON"),
            FabricationLightChannel.Headlights => Text(LocKey.UiGarageFabricationLightHeadlights, "LIGHT: HEADLIGHTS"),
            FabricationLightChannel.Brake => Text(LocKey.UiGarageFabricationLightBrake, "LIGHT: BRAKE"),
            _ => Text(LocKey.UiGarageFabricationLightOff, "LIGHT: OFF"),
        };
        mirrorLabel.Value = Selected.MirrorLink != 0
            ? Text(LocKey.UiGarageFabricationUnlink, "UNLINK") : Text(LocKey.UiGarageFabricationMirror, "MIRROR");
        ShowPaint();

        // The range goes in before the value, so that the value is placed on the scale of the
        // present field. It is set without notice, or merely selecting a part would run SetValue
        // and edit it. The label comes last because it reads the slider.
        var (least, most) = FabricationEditing.Range(part, field);
        valueSlider.SetRange(least, most);
        valueSlider.SetWithoutNotice(FabricationEditing.Get(Selected, field));
        valueLabel.Value = Describe(valueSlider.Value);
    }

    void ShowPaint()
    {
        // Compared as Color32, in 8-bit channels, and not as floats.
        Color32 worn = paintLens ? Selected.LensColor : Selected.Color;
        // A part in body paint shows no swatch as chosen, since its own colour is not what is
        // seen; a lens keeps its colour whatever the finish.
        bool isPainted = paintLens || Selected.Finish != FabricationFinish.BodyPaint;
        string? id = isPainted ? Array.Find(Paints, paint => (Color32)paint.Color == worn).Id : null;
        ColourChoice.Show(swatches, Paints, id, onCarId: null);
    }

    string Describe(float value)
    {
        // With the English texts, a size of 1.5 reads "SIZE 1.50x", an extra of 0.25 "EXTRA 25%",
        // a turn of 44.6 "TURN 45°" and a width of 0.125 "WIDTH 12.5 CM". The invariant culture
        // keeps the decimal point in every language.
        string name = Text(FieldNames[(int)field].Key, FieldNames[(int)field].English);
        return field switch
        {
            FabricationField.Size => LocalizationService.Format(
                LocKey.UiGarageFabricationValueSize, "SIZE {value}x", new { value = value.ToString("0.00", CultureInfo.InvariantCulture) }),
            FabricationField.Extra => LocalizationService.Format(
                LocKey.UiGarageFabricationValueExtra, "EXTRA {value}%", new { value = Maths.RoundToInt(value * 100) }),
            FabricationField.Turn or FabricationField.Tilt => LocalizationService.Format(
                LocKey.UiGarageFabricationValueAngle, "{name} {value}°", new { name, value = Maths.RoundToInt(value) }),
            _ => LocalizationService.Format(
                LocKey.UiGarageFabricationValueLength, "{name} {value} CM",
                new { name, value = (value * 100).ToString("0.#", CultureInfo.InvariantCulture) }),
        };
    }
}
