/*
 * Turns the names of sorting layers into numbers and back. The list comes from a JSON file and is
 * kept in layers for the whole process; Find, NameOf and the conversions from file values look
 * there. A name in a file is first checked by SortingLayerName and then numbered by Find.
 */
#include "Hostside/Drawing/SortingLayers.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Suggestions.h"
#include "Hostside/Drawing/SortingLayerName.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>

namespace Hostside {

void SortingLayers::Describe(TypeDescription<SortingLayers> type) {
    type.Base<DataAsset>().Fields<&SortingLayers::names>();
}
DESCRIBED_TYPE(SortingLayers, "Hostside.SortingLayers")

static constexpr std::string_view identifier = "drawing/SortingLayers";

struct ListedLayers {
    std::vector<std::string> names;
    // False if no list was loaded; SortingLayerName::FromValue then accepts every name.
    bool isListed = false;
};

static constinit ProcessWide<ListedLayers> layers([] {
    auto made = std::make_unique<ListedLayers>();
    auto &[names, isListed] = *made;
    ContentLoader &loader = ContentLoader::Current();
    if (loader.LoadText(std::string(identifier).append(".json"))) {
        if (const Ref<SortingLayers> listed = loader.Load<SortingLayers>(identifier)) {
            names = listed->Names();
            isListed = true;
        }
    }
    // Find relies on this entry: for an unknown name it calls Default(), which is Find("Default")
    // and would otherwise recurse without end. A list of "Back" and "Front" becomes "Default",
    // "Back", "Front", numbered 0 to 2.
    if (std::ranges::find(names, "Default") == names.end())
        names.insert(names.begin(), "Default");
    return made;
});

int SortingLayers::Find(std::string_view name) {
    const std::vector<std::string> &names = layers.Get().names;
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? Default() : int(found - names.begin());
}

std::string SortingLayers::NameOf(int layer) {
    const std::vector<std::string> &names = layers.Get().names;
    return layer >= 0 && size_t(layer) < names.size() ? names[size_t(layer)] : std::string();
}

SortingLayerName SortingLayerName::FromValue(const Value &value) {
    SortingLayerName name;
    name.assign(value.IsNull() ? "" : value.AsText());
    const auto &[names, isListed] = layers.Get();
    if (!name.empty() && isListed && std::ranges::find(names, name) == names.end())
        throw FormatError("There is no sorting layer " + Json::Stringify(value) + SuggestionFrom(names, name));
    return name;
}

SortingLayerNumber SortingLayerNumber::FromValue(const Value &value) {
    // With a loaded list, an unknown name throws here before Find can fall back to "Default".
    return {value.IsText() ? SortingLayers::Find(SortingLayerName::FromValue(value)) : Convert<int>(value)};
}

}
