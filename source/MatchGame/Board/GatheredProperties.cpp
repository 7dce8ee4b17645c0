/*
 * Turns values listed by kind into the by-property lists that Properties reads, merging them when
 * the definition is loaded and using the merged list whenever a board's properties are created
 * from it.
 */
#include "MatchGame/Board/GatheredProperties.h"

#include "MatchGame/Board/BlockDefinition.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void GatheredPropertiesDefinition::OnLoaded() {
    complete = properties;
    for (const OwnProperties &kind : kinds) {
        for (const auto &[key, value] : kind.values) {
            auto rule = std::ranges::find(complete, key, &Property::key);
            // A key that the inherited list lacks gets a property of its own, with a default of 0
            // for everything not listed.
            if (rule == complete.end())
                rule = complete.insert(rule, {.key = key});
            // Added behind the inherited values, so that these win for the same block: Properties
            // lets the last one count.
            if (kind.block)
                rule->blocks.push_back({kind.block, value});
            if (kind.variant)
                rule->variants.push_back({kind.variant, value});
            if (kind.modifier)
                rule->modifiers.push_back({kind.modifier, value});
        }
    }
}

std::shared_ptr<Properties> CreateProperties(const PropertiesDefinition &definition) {
    // The member CreateProperties isn't virtual and reads only the inherited list, so the type has
    // to be checked here.
    const auto *const gathered = dynamic_cast<const GatheredPropertiesDefinition *>(&definition);
    return gathered ? std::make_shared<Properties>(gathered->Complete()) : definition.CreateProperties();
}

void OwnProperties::Describe(TypeDescription<OwnProperties> type) {
    using Self = OwnProperties;
    type.Fields<&Self::block, &Self::variant, &Self::modifier, &Self::values>();
}

void GatheredPropertiesDefinition::Describe(TypeDescription<GatheredPropertiesDefinition> type) {
    type.Base<PropertiesDefinition>().Fields<&GatheredPropertiesDefinition::kinds>();
}
DESCRIBED_TYPE(GatheredPropertiesDefinition, "MatchGame.GatheredPropertiesDefinition")

}
