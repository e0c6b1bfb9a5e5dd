/*
 * Fills a modal tree with the plug-in's parameters, each stored under its index, so the value of
 * the chosen entry can be returned as it is.
 */
#include "adapter/editor/YSelectParameter.h"

#include "lists/YStringListBoxWithTree.h"
#include "plugin/YAudioPlugin.h"

std::optional<int> YSelectParameter(const YAudioPlugin& plugin, YControl& owner, int present) {
    YStringListBoxWithTreeWindow window(&owner, u"ParameterSelector", YTranslate(u"Select parameter"),
                                        YTranslate(u"Global"));
    const int count = plugin.GetTotalParameterCount();
    // An ID like "Filter - Gain" is split at " - " into two parts for the tree.
    for (int i = 0; i < count; i++)
        window.AddString(YSplitByString(plugin.GetParameterID(i), u" - "), i);
    if (present >= 0 && present < count)
        window.SetValue(present);
    return window.ShowModal() == 1 ? window.GetValue() : std::nullopt;
}
