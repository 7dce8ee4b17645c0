/*
 * Turns the number of an event's level into the name of the asset to play. Both concrete
 * components share GetLevelMapping, which calls the virtual ChooseLevel and treats an empty name
 * and a thrown Error alike. Each ChooseLevel casts the event model to the interface it needs, so a
 * missing model or one of another kind counts as having no level.
 */
#include "Game/Levels/Sources/EventLevelMappingComponents.h"

#include "Game/EventKit/Level/ILevelEventTraits.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

std::string LevelPoolMappingComponent::GetLevelMapping(int32_t levelId) {
    try {
        if (std::string name = ChooseLevel(levelId); !name.empty())
            return name;
    } catch (const Error &) {
        // This error isn't logged, as the configuration, which is logged below, tells more.
    }
    const auto *model = dynamic_cast<const ILevelPoolQuestModel *>(EventModel());
    Norvex::Services::GetLogger<LevelPoolMappingComponent>().Error(
        "GetLevelMapping failed for level: {0}, current config: {1}", levelId,
        Json::Stringify(model ? Value(model->Config()) : Value()));
    return "dn1_1";
}

std::string LevelPoolMappingComponent::ChooseLevel(int32_t levelId) {
    const auto *model = dynamic_cast<const ILevelPoolQuestModel *>(EventModel());
    const List pool = model ? model->GetLevelPool(levelId) : List();
    // The completions wrap round the pool: with 3 variants, the counts 0, 1, 2 and 3 give the
    // variants 0, 1, 2 and 0. The empty pool has to be caught first, since a remainder by zero is
    // undefined.
    return pool.Count() == 0 ? "" : Convert<std::string>(pool[model->CompletionCount() % int32_t(pool.Count())]);
}

std::string RandomLevelPoolMappingComponent::ChooseLevel(int32_t levelId) {
    auto *model = dynamic_cast<IRandomLevelPoolQuestModel *>(EventModel());
    // An empty name makes the inherited GetLevelMapping log the failure and return its standard
    // level.
    return model ? model->GetLevelBundleName(levelId) : "";
}

void LevelPoolMappingComponent::SetLevelMapping(int32_t levelId, const std::string &levelName) {
    const auto *model = dynamic_cast<const ILevelPoolQuestModel *>(EventModel());
    const Dictionary data = model ? DictionaryAt(model->Config(), "data") : nullptr;
    // The keys are level numbers as text, so level 12 is set under "12".
    if (const Dictionary mapping = DictionaryAt(data, LEVEL_MAPPING))
        mapping.Set(ToText(levelId), levelName);
}

void EventLevelMappingComponent::Describe(TypeDescription<EventLevelMappingComponent> type) {
    type.Base<DataAsset>().Abstract();
}
DESCRIBED_TYPE(EventLevelMappingComponent, "Tarrowby.EventLevelMappingComponent")

void LevelPoolMappingComponent::Describe(TypeDescription<LevelPoolMappingComponent> type) {
    type.Base<EventLevelMappingComponent>();
}
DESCRIBED_TYPE(LevelPoolMappingComponent, "Tarrowby.LevelPoolMappingComponent")

void RandomLevelPoolMappingComponent::Describe(TypeDescription<RandomLevelPoolMappingComponent> type) {
    type.Base<LevelPoolMappingComponent>();
}
DESCRIBED_TYPE(RandomLevelPoolMappingComponent, "Tarrowby.RandomLevelPoolMappingComponent")

}
