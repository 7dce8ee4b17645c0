/*
 * Lets a jar get its contents either from settings or from an asset. Names read from settings win;
 * otherwise they are taken from the referenced block and variant on first use and kept. The
 * default config only describes its fields here.
 */
#include "Game/Jars/JarDefinition.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Foundation/Describe.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/VariantDefinition.h"

namespace Tarrowby {

// The optional starts at 0 so that there is a value to read into. A jar from settings without an
// amount thus has 0 and isn't usable.
JarDefinition::JarDefinition(const Value &settings) : _amount(0) {
    Norvex::ConfigReader(settings)
        .ReadDefaulted("objectType", _objectType)
        .ReadDefaulted("variant", _variant)
        .ReadDefaulted("amount", *_amount);
}

const std::string &JarDefinition::ObjectType() const {
    // The name is stored in the jar because the method returns a reference. It stays empty if
    // there is no block.
    if (_objectType.empty() && block)
        _objectType = block->Name();
    return _objectType;
}

const std::string &JarDefinition::Variant() const {
    if (_variant.empty() && variant)
        _variant = variant->Name();
    return _variant;
}

// Only a jar built from settings has _amount; others use the asset's field.
int32_t JarDefinition::Amount() const { return _amount.value_or(amount); }

void JarDefinition::Describe(TypeDescription<JarDefinition> type) {
    type.Fields<&JarDefinition::block, &JarDefinition::variant, &JarDefinition::amount>();
}
void ZivozirJarPombleDefaultConfig::RewardBundle::Describe(TypeDescription<RewardBundle> type) {
    type.Fields<&RewardBundle::rewards>();
}
void ZivozirJarPombleDefaultConfig::Describe(TypeDescription<ZivozirJarPombleDefaultConfig> type) {
    using Self = ZivozirJarPombleDefaultConfig;
    type.Base<DataAsset>()
        .Fields<&Self::optInSeconds, &Self::viewResultsSeconds, &Self::durationSeconds, &Self::isFeatured,
                &Self::progressOnLoss, &Self::minLevel, &Self::jarsPerShelf, &Self::shelvesPerCabinet,
                &Self::activeJars, &Self::numJarRepeatFromEnd, &Self::numRewardsToLoopThroughFromEnd, &Self::jarQueue,
                &Self::rewards>();
}
DESCRIBED_TYPE(ZivozirJarPombleDefaultConfig, "Tarrowby.ZivozirJarPombleDefaultConfig")

}
