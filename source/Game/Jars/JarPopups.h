#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/Achievements/AchievementUIFlows.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/Jars/JarViews.h"

#include "Engine/UI/Controls/Looks.h"

namespace Tarrowby {

// For all popups of the jar event; "popupType" says which.
struct ZivozirJarPomblePopupConfig : AchievementPopupConfig {
    static void Describe(TypeDescription<ZivozirJarPomblePopupConfig> type);
};

// Explains it.
class ZivozirJarPombleInfoPopup : public BaseEventPopup<AchievementPopupConfig> {
public:
    static void Describe(TypeDescription<ZivozirJarPombleInfoPopup> type);

protected:
    // Among the achievements.
    Norvex::IEventModel *GetEventById(const std::string &id) const override;
    // None once it has ended.
    ZivozirJarPombleModel *Jars() const;
};

// Invites the player, and shows the open jars and the cabinet afterwards. What the last level has brought is filled in,
// and the next jars take the places of the full ones.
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
    // Of the main button.
    Ref<Label> caption;
    // "invitation" and "jars".
    Ref<Norvex::Looks> looks;
    Routine progress;
    std::optional<TimeSpan> joined;
};

// How many jars it were.
class ZivozirJarPombleResultsPopup final : public ZivozirJarPombleInfoPopup {
public:
    static void Describe(TypeDescription<ZivozirJarPombleResultsPopup> type);

protected:
    void Initialize() override;

private:
    Ref<Label> jarsFilled;
    Ref<Label> best;
    // "record" and "usual".
    Ref<Norvex::Looks> looks;
};

// What the event's badge, a link or the map opens: the popup that fits its phase.
class ZivozirJarPombleUIFlow final : public AbstractQueuedPopupUIFlow,
                                     public virtual IAchievementModelHolder,
                                     public IDefaultPopupFlow {
public:
    IAchievementModel *Model() const override { return model; }
    void SetModel(IAchievementModel *newModel) override { model = newModel; }

    // None where there is nothing to show.
    Config PopupOfPhase() const;

    static void Describe(TypeDescription<ZivozirJarPombleUIFlow> type);

private:
    void CreateQueue() override;

    IAchievementModel *model = nullptr;
    Ref<ScriptableEventPopupConfig<>> popupConfig;
    Ref<ScriptableEventPopupConfig<>> resultsPopupConfig;
};

}
