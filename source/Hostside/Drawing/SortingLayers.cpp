#include "Hostside/Drawing/SortingLayers.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>

namespace Hostside {

void SortingLayers::Describe(TypeDescription<SortingLayers> type) {
    type.Base<DataAsset>().Fields<&SortingLayers::names>();
}
DESCRIBED_TYPE(SortingLayers, "Hostside.SortingLayers")

static constexpr std::string_view identifier = "drawing/SortingLayers";

static constinit ProcessWide<std::vector<std::string>> layers([] {
    auto names = std::make_unique<std::vector<std::string>>();
    ContentLoader &loader = ContentLoader::Current();
    if (loader.LoadText(std::string(identifier).append(".json"))) {
        if (const Ref<SortingLayers> listed = loader.Load<SortingLayers>(identifier))
            *names = listed->Names();
    }
    if (std::ranges::find(*names, "Default") == names->end())
        names->insert(names->begin(), "Default");
    return names;
});

int SortingLayers::Find(std::string_view name) {
    const std::vector<std::string> &names = layers.Get();
    const auto found = std::ranges::find(names, name);
    return found == names.end() ? Default() : int(found - names.begin());
}

std::string SortingLayers::NameOf(int layer) {
    const std::vector<std::string> &names = layers.Get();
    return layer >= 0 && size_t(layer) < names.size() ? names[size_t(layer)] : std::string();
}

SortingLayerNumber SortingLayerNumber::FromValue(const Value &value) {
    return {value.IsText() ? SortingLayers::Find(value.AsText()) : Convert<int>(value)};
}

}
