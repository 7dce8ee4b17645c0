/*
 * Lets the collection quest run only when its theme is ready, and registers the quest, its
 * sub-quests and their tracking as described types. BaseCollectionTimeQuestModel::IsActive is
 * asked first and ThemeIsReady only if that is true, so a missing theme holds back an otherwise
 * active quest.
 */
#include "Game/LiveEvents/ChestnutTime/BiscaneTimeQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

bool BiscaneTimeQuestModel::ThemeIsReady() const {
    if (!requireTheme)
        return true;
    const Norvex::ServiceRef<IThemeService> themes;
    // Both mappings must exist: the welcome screen items read the first, the popup and the level
    // effect the second.
    if (themes && themes->IsThemeDataReady() && themes->ThemeDataMappingExists("WelcomeScreenThemeData") &&
        themes->ThemeDataMappingExists("CollectionTimeThemeData"))
        return true;
    // Logged on each call that finds the theme missing, and also if there is no theme service.
    Norvex::Services::GetLogger<BiscaneTimeQuestModel>().Warn("Missing theme, not activating quest: {0}.", Id());
    return false;
}

void BiscaneTimeQuestModel::Describe(TypeDescription<BiscaneTimeQuestModel> type) {
    type.Base<BaseCollectionTimeQuestModel>().Fields<&BiscaneTimeQuestModel::requireTheme>().Mark(
        EventSettings().Has<bool>("progressOnLoss"));
}
void BiscaneTimeSubQuestModel::Describe(TypeDescription<BiscaneTimeSubQuestModel> type) {
    type.Base<BaseCollectionSubQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(BiscaneTimeQuestModel, "Tarrowby.BiscaneTimeQuestModel")
DESCRIBED_TYPE(BiscaneTimeSubQuestModel, "Tarrowby.BiscaneTimeSubQuestModel")

class BiscaneTimeSubQuestTracking final : public BaseCollectionSubQuestTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "BiscaneTime"; }
    static void Describe(TypeDescription<BiscaneTimeSubQuestTracking> type) {
        type.Base<BaseCollectionSubQuestTracking>();
    }
};
DESCRIBED_TYPE(BiscaneTimeSubQuestTracking, "Tarrowby.BiscaneTimeSubQuestTracking")

}
