#pragma once

#include "Foundation/Asset.h"

#include <string>
#include <string_view>
#include <vector>

namespace Hostside {

// The layers that everything is drawn in, from the back to the front, as content/drawing/SortingLayers.json lists them.
// A layer's number is its index in that list.
class SortingLayers final : public DataAsset {
public:
    // The number of "Default", which also stands in for a name that is not in the list.
    static int Default() { return Find("Default"); }
    static int Find(std::string_view name);
    static std::string NameOf(int layer);

    static void Describe(TypeDescription<SortingLayers> type);

    const std::vector<std::string> &Names() const { return names; }

private:
    std::vector<std::string> names;
};

// The type of fields that hold a sorting layer. Files give the layer's name.
struct SortingLayerNumber {
    int number = SortingLayers::Default();

    static SortingLayerNumber FromValue(const Value &value);
    Value ToValue() const { return SortingLayers::NameOf(number); }
    bool operator==(const SortingLayerNumber &) const = default;
};

}

using namespace Hostside;
