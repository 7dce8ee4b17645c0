#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/UI/PopupConfigs.h"

namespace Tarrowby {

class IZozivAdUvuvireSubQuestModel;
class QuestFtue;
class ZozivAdUvuvireQuestModel;
class ZozivAdUvuvireSubQuestModel;

using ZozivAdUvuvirePopupConfig = PlainEventPopupConfig<CanvasViewType::PROMO_ZOZIV_AD_UVUVIRE_POPUP>;
using ZozivAdUvuvireWatchPopupConfig = PlainEventPopupConfig<CanvasViewType::PROMO_ZOZIV_AD_UVUVIRE_WATCH_POPUP>;

// Shows the word of the day, and passes it to the components in its child objects. The opening animation depends on the
// last win, and on what the player has been told before.
class ZozivAdUvuvirePopup final : public BaseAutoRotatingEventPopup<ZozivAdUvuvirePopupConfig>,
                                  public Norvex::IComponentBinderOf<IBaseQuestModel *>,
                                  public Norvex::IComponentBinderOf<IZozivAdUvuvireSubQuestModel *> {
public:
    void RegisterComponentToBind(Norvex::IBindableComponent &component) override;
    void OnShowComplete() override;
    void Close() override;

    // Called by buttons and clips.
    void OpenTermsDisclosure();
    // Called after the rewards. Leads on to the next word, or to the end.
    void RewardsShown();

    static void Describe(TypeDescription<ZozivAdUvuvirePopup> type);

protected:
    bool Setup() override;

private:
    void SetupComponent(Norvex::IBindableComponent &component);
    // Returns the trigger that opens the popup, with an explanation or a warning if one is due, and counts that as
    // shown.
    std::string_view ChooseIntro();
    std::string_view ChooseIntroInProgress();

    // Explains the event at the first opening. May be null.
    Ref<QuestFtue> RunOnceFtue;
    // Null once the word's quest has gone.
    Ref<ZozivAdUvuvireSubQuestModel> word;
    Ref<ZozivAdUvuvireQuestModel> mainQuest;
};

// Announces a new word, and leads to it.
class ZozivAdUvuvireWatchPopup final : public BaseEventPopup<ZozivAdUvuvireWatchPopupConfig> {
public:
    void OnShowComplete() override;
    void Affirmative() override;

    static void Describe(TypeDescription<ZozivAdUvuvireWatchPopup> type);

private:
    Ref<ScriptableEventPopupConfig<>> wordPopup;
};

}
