/*
 * Splits a "name=text" argument and applies it to a plug-in, which reads the text itself.
 * FindParameter turns the name into an index or throws, so SetParameterText gets a valid one.
 */
#include "tools/host/YParameterSetting.h"

#include "core/YException.h"

YParameterSetting YParameterSetting::Parse(const std::string& argument) {
    const std::size_t equals = argument.find('=');
    if (equals == std::string::npos)
        throw YException(YFormat(u"\"{0}\" should be a parameter's name, an equals sign and a value.", argument));
    // Splits at the first equals sign: "A=b=c" sets A to "b=c".
    return {argument.substr(0, equals), argument.substr(equals + 1)};
}

void YParameterSetting::Apply(YHostedPlugin& plugin) const {
    const int index = FindParameter(plugin, name);
    if (!plugin.SetParameterText(index, text))
        throw YException(
            YFormat(u"{0} can't be set to \"{1}\".", std::string_view(plugin.GetParameterName(index)), text));
}

int FindParameter(YHostedPlugin& plugin, const std::string& name) {
    int found = -1;
    YString candidates;
    for (int i = 0; i < plugin.GetParameterCount(); i++) {
        const std::string candidate = plugin.GetParameterName(i);
        // A full match wins at once, even if endings matched before.
        if (candidate == name)
            return i;
        if (name.empty() || !candidate.ends_with(name))
            continue;
        found = i;
        candidates.Append(u"\n  ").Append(YString(candidate));
    }
    if (found < 0)
        throw YException(YFormat(u"No parameter is called \"{0}\".", name));
    // Each candidate adds a line break in front: one match has it at index 0, a second puts one
    // further on.
    if (candidates.FindLastChar(u'\n') > 0)
        throw YException(YFormat(u"Several parameters end in \"{0}\":{1}", name, candidates));
    return found;
}
