/*
 * Picks one running daily task and draws it as a tile. Setup looks up the task and its definition
 * in the model, and Bind then fills the widgets from those two pointers, so Setup has to run
 * first. Both are cleared at each Setup, so a tile given another model keeps nothing of the last
 * one.
 */
#include "Game/LiveEvents/DailySpecials/IDailySpecialsManager.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/Welcome/WelcomeEventItem.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Hostside/Canvas/Image.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// The tile of the older daily tasks on the welcome screen, with the task that is under way.
class DailySpecialEventItem final : public WelcomeEventItem {
    using Self = DailySpecialEventItem;

public:
    void Setup(IComponentHolder &newModel) override {
        WelcomeEventItem::Setup(newModel);
        subQuest = nullptr;
        definition = nullptr;
        if (const auto *quest = ModelAs<IDailySpecialsQuestModel>()) {
            // The first sub-quest in progress is taken. If there is none, subQuest stays null and
            // Bind returns before it touches a widget.
            for (IDailySpecialsSubQuestModel *each : quest->SubQuests()) {
                if (!subQuest && each->State() == QuestModelState::InProgress)
                    subQuest = each;
            }
        }
        // Without a definition, Bind still shows the progress and leaves out only the description.
        if (subQuest && manager)
            definition = manager->GetDefinition(subQuest->Type());
    }

    void Bind() override {
        if (!subQuest)
            return;
        WelcomeEventItem::Bind();
        Switch(bannerImage, false);
        Switch(bannerText, false);
        // Progress() is a fraction: 0.125 fills an eighth of the image, and gives 12.5 below,
        // which is shown as 12%.
        if (progressFill)
            progressFill->SetFillAmount(subQuest->Progress());
        // Halves are rounded to the even number.
        ShowText(progressPercentage, Format("{0}%", int32_t(std::nearbyint(subQuest->Progress() * 100))));
        if (definition)
            ShowText(progressText,
                     definition->GetDescription(subQuest->TargetValue(), ValueAt(subQuest->Data(), "variant")));
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<WelcomeEventItem>().Fields<&Self::progressFill, &Self::progressPercentage, &Self::progressText>();
    }

private:
    Ref<Image> progressFill;
    Ref<Label> progressPercentage;
    Ref<Label> progressText;

    ServiceRef<IDailySpecialsManager> manager;
    Ref<IDailySpecialsSubQuestModel> subQuest;
    IDailySpecialsDefinition *definition = nullptr;
};
DESCRIBED_TYPE(DailySpecialEventItem, "Tarrowby.DailySpecialEventItem")

}
