#pragma once

#include "MatchGame/Board/Properties.h"

#include <map>

namespace MatchGame {

// What one kind of block, variant or modifier brings to the board's rule table.
struct OwnProperties {
    Ref<BlockDefinition> block;
    Ref<VariantDefinition> variant;
    Ref<ModifierDefinition> modifier;
    std::map<Properties::Key, int32_t> values;
    static void Describe(TypeDescription<OwnProperties> type);
};

// A rule table to which every piece adds its own values:
//
//     "kinds": [{ "gather": "lists/properties" }]
//
// where each is {"block": "board/blocks/crate/Crate", "values": {"Breakable": 1, "BreakScore": 20}}.
class GatheredPropertiesDefinition final : public PropertiesDefinition {
public:
    std::vector<OwnProperties> kinds;

    // The rules with all that was added to them.
    const std::vector<Property> &Complete() const { return complete; }
    static void Describe(TypeDescription<GatheredPropertiesDefinition> type);

protected:
    void OnLoaded() override;

private:
    std::vector<Property> complete;
};

std::shared_ptr<Properties> CreateProperties(const PropertiesDefinition &definition);

}
