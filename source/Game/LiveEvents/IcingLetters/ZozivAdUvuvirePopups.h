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

// The word of the day. The letters and all other parts below it get the word from the popup; how it begins depends on
// what the player knows already, and on what the last win has brought.
class ZozivAdUvuvirePopup final : public BaseAutoRotatingEventPopup<ZozivAdUvuvirePopupConfig>,
                                  public Norvex::IComponentBinderOf<IBaseQuestModel *>,
                                  public Norvex::IComponentBinderOf<IZozivAdUvuvireSubQuestModel *> {
public:
    void RegisterComponentToBind(Norvex::IBindableComponent &component) override;
    void OnShowComplete() override;
    void Close() override;

    // For its buttons and clips.
    void OpenTermsDisclosure();
    // Leads on to what comes after the rewards: the next word, or the end.
    void RewardsShown();

    static void Describe(TypeDescription<ZozivAdUvuvirePopup> type);

protected:
    bool Setup() override;

private:
    void SetupComponent(Norvex::IBindableComponent &component);
    // The trigger that it comes in with. What it explains or warns of counts as seen.
    std::string_view ChooseIntro();
    std::string_view ChooseIntroInProgress();

    // Explains the event at the first opening. May be none.
    Ref<QuestFtue> RunOnceFtue;
    // None once it has gone.
    Ref<ZozivAdUvuvireSubQuestModel> word;
    Ref<ZozivAdUvuvireQuestModel> mainQuest;
};

// Tells of a new word, and leads to it.
class ZozivAdUvuvireWatchPopup final : public BaseEventPopup<ZozivAdUvuvireWatchPopupConfig> {
public:
    void OnShowComplete() override;
    void Affirmative() override;

    static void Describe(TypeDescription<ZozivAdUvuvireWatchPopup> type);

private:
    // That of the word.
    Ref<ScriptableEventPopupConfig<>> wordPopup;
};

}
