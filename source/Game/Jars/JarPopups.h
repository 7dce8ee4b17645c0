#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/Achievements/AchievementUIFlows.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Jars/JarViews.h"

#include "Engine/UI/Controls/Looks.h"

namespace Tarrowby {

// The configuration of all popups of the jar event; "popupType" says which one opens.
struct ZivozirJarPomblePopupConfig : AchievementPopupConfig {
    static void Describe(TypeDescription<ZivozirJarPomblePopupConfig> type);
};

// Explains the jar event.
class ZivozirJarPombleInfoPopup : public BaseEventPopup<AchievementPopupConfig> {
public:
    static void Describe(TypeDescription<ZivozirJarPombleInfoPopup> type);

protected:
    // Returns the achievement with this id, as the jar event is an achievement.
    Norvex::IEventModel *GetEventById(const std::string &id) const override;
    // Null once the event has ended.
    ZivozirJarPombleModel *Jars() const;
};

// Invites the player to the jar event. Once he has joined, it shows the open jars and the cabinet: what the last level
// brought fills the jars, and new jars take the places of the full ones.
class ZivozirJarPomblePopup final : public ZivozirJarPombleInfoPopup {
public:
    void OnShowComplete() override;
    // Opts in, or leads to the next level.
    void Affirmative() override;
    void Close() override;

    static void Describe(TypeDescription<ZivozirJarPomblePopup> type);

protected:
    void Initialize() override;

private:
    void ShowJars() const;
    void ShowCabinet() const;
    Routine ShowProgress();
    Routine ReplaceJars();
    JarView *ViewAt(int32_t place) const;

    std::vector<Ref<JarView>> jars;
    std::vector<Ref<JarShelfView>> shelves;
    // The text of the main button.
    Ref<Label> caption;
    // Switches between the looks "invitation" and "jars".
    Ref<Norvex::Looks> looks;
    Routine progress;
    std::optional<TimeSpan> joined;
};

// Tells how many jars were filled.
class ZivozirJarPombleResultsPopup final : public ZivozirJarPombleInfoPopup {
public:
    static void Describe(TypeDescription<ZivozirJarPombleResultsPopup> type);

protected:
    void Initialize() override;

private:
    Ref<Label> jarsFilled;
    Ref<Label> best;
    // Switches between the looks "record" and "usual".
    Ref<Norvex::Looks> looks;
};

// Opens the popup that fits the event's phase. Used by the event's badge, by links and by the map.
class ZivozirJarPombleUIFlow final : public AbstractQueuedPopupUIFlow,
                                     public virtual IAchievementModelHolder,
                                     public IDefaultPopupFlow {
public:
    IAchievementModel *Model() const override { return model; }
    void SetModel(IAchievementModel *newModel) override { model = newModel; }

    // Null if there is nothing to show.
    Config PopupOfPhase() const;

    static void Describe(TypeDescription<ZivozirJarPombleUIFlow> type);

private:
    void CreateQueue() override;

    IAchievementModel *model = nullptr;
    Ref<ScriptableEventPopupConfig<>> popupConfig;
    Ref<ScriptableEventPopupConfig<>> resultsPopupConfig;
};

}
