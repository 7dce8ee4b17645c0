#include "Game/Jars/JarDefinition.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Foundation/Describe.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/VariantDefinition.h"

namespace Tarrowby {

JarDefinition::JarDefinition(const Value &settings) : _amount(0) {
    Norvex::ConfigReader(settings)
        .ReadDefaulted("objectType", _objectType)
        .ReadDefaulted("variant", _variant)
        .ReadDefaulted("amount", *_amount);
}

const std::string &JarDefinition::ObjectType() const {
    if (_objectType.empty() && block)
        _objectType = block->Name();
    return _objectType;
}

const std::string &JarDefinition::Variant() const {
    if (_variant.empty() && variant)
        _variant = variant->Name();
    return _variant;
}

int32_t JarDefinition::Amount() const { return _amount.value_or(amount); }

void JarDefinition::Describe(TypeDescription<JarDefinition> type) {
    type.Field<&JarDefinition::block>("block").Field<&JarDefinition::variant>("variant").Field<&JarDefinition::amount>(
        "amount");
}
void ZivozirJarPombleDefaultConfig::RewardBundle::Describe(TypeDescription<RewardBundle> type) {
    type.Field<&RewardBundle::rewards>("rewards");
}
void ZivozirJarPombleDefaultConfig::Describe(TypeDescription<ZivozirJarPombleDefaultConfig> type) {
    using Self = ZivozirJarPombleDefaultConfig;
    type.Base<DataAsset>()
        .Field<&Self::optInSeconds>("optInSeconds")
        .Field<&Self::viewResultsSeconds>("viewResultsSeconds")
        .Field<&Self::durationSeconds>("durationSeconds")
        .Field<&Self::isFeatured>("isFeatured")
        .Field<&Self::progressOnLoss>("progressOnLoss")
        .Field<&Self::minLevel>("minLevel")
        .Field<&Self::jarsPerShelf>("jarsPerShelf")
        .Field<&Self::shelvesPerCabinet>("shelvesPerCabinet")
        .Field<&Self::activeJars>("activeJars")
        .Field<&Self::numJarRepeatFromEnd>("numJarRepeatFromEnd")
        .Field<&Self::numRewardsToLoopThroughFromEnd>("numRewardsToLoopThroughFromEnd")
        .Field<&Self::jarQueue>("jarQueue")
        .Field<&Self::rewards>("rewards");
}
DESCRIBED_TYPE(ZivozirJarPombleDefaultConfig, "Tarrowby.ZivozirJarPombleDefaultConfig")

}
