#pragma once

#include "MatchGame/Board/Properties.h"

#include <map>

namespace MatchGame {

// The values that one kind of block, variant or modifier adds to the board's rule table.
struct OwnProperties {
    Ref<BlockDefinition> block;
    Ref<VariantDefinition> variant;
    Ref<ModifierDefinition> modifier;
    std::map<Properties::Key, int32_t> values;
    static void Describe(TypeDescription<OwnProperties> type);
};

// A rule table that is gathered from lists, in which every piece has its own values:
//
//     "kinds": [{ "gather": "lists/properties" }]
//
// An entry there is {"block": "board/blocks/crate/Crate", "values": {"Breakable": 1, "BreakScore": 20}}.
class GatheredPropertiesDefinition final : public PropertiesDefinition {
public:
    std::vector<OwnProperties> kinds;

    // The inherited `properties`, plus the values that `kinds` lists for blocks, variants and modifiers.
    const std::vector<Property> &Complete() const { return complete; }
    static void Describe(TypeDescription<GatheredPropertiesDefinition> type);

protected:
    void OnLoaded() override;

private:
    std::vector<Property> complete;
};

std::shared_ptr<Properties> CreateProperties(const PropertiesDefinition &definition);

}
