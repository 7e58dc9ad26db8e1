using System.Runtime.CompilerServices;

namespace Vantor.Localization;

/// <summary>Lets a label in a template say key="ui.area.name"; its authored text becomes the English one.</summary>
sealed class KeyTemplateExtension : ITemplateExtension
{
    public void Read(TemplateElement element)
    {
        if (element.Component is not Text label) return;
        string? key = element.Take("key");
        if (key == null && !(element.Has("text") && element.Node.Get<LocalizedTextBinding>() != null)) return;

        // A text that is set anew without a key must not be overwritten by the binding of the included file.
        var binding = element.Node.GetOrAdd<LocalizedTextBinding>();
        (binding.label, binding.key) = (label, key);
        element.Later(() => binding.english = label.Value);
    }

    [ModuleInitializer]
    internal static void Install() => TemplateElement.Extensions.Add(new KeyTemplateExtension());
}
