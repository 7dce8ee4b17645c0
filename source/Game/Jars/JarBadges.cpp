#include "Game/Achievements/AchievementProgressBadge.h"
#include "Game/Events/MapEvents.h"
#include "Game/Jars/ZivozirJarPombleModel.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

// The jar event on the map: how long its phase lasts, and how many jars are full. It also shows while the player is
// invited, and while there are results.
class ZivozirJarPombleBadge final : public BaseAchievementBadge {
public:
    static void Describe(TypeDescription<ZivozirJarPombleBadge> type) {
        using Self = ZivozirJarPombleBadge;
        type.Base<BaseAchievementBadge>().Fields<&Self::timer, &Self::count, &Self::countBacking, &Self::pip>();
    }

protected:
    void OnStart() override {
        BaseAchievementBadge::OnStart();
        if (AchievementModel() && !AchievementModel()->IsActive())
            AbstractModelBadge::OnStart();
    }
    void Initialize() override {
        Norvex::SecondTicker::Follow({this, &ZivozirJarPombleBadge::OnSecond});
        BaseAchievementBadge::Initialize();
    }
    void UpdateProgress() override {
        const auto jars = Jars();
        if (!jars)
            return;
        // While only the results are shown, the time that is left is no time to play: the timer says that the event has
        // ended.
        const bool isOver = jars->CurrentState() == ZivozirJarPombleModel::ModelState::RESULTS;
        timer->SetText(
            Norvex::TimeFormat::MillisecondsToStdHumanReadableWithEnded(isOver ? int64_t(0) : jars->TimeLeft()));
        const bool isInvited = jars->CurrentState() == ZivozirJarPombleModel::ModelState::OPTIN;
        count->SetText(ToText(jars->JarsCompleted()));
        count->Host()->SetActive(!isInvited);
        countBacking->SetActive(!isInvited);
        // A full jar is news, and so are results that the player hasn't seen yet.
        const bool hasNews = jars->IsActive() ? jars->CompletedJarIndex() >= 0 : jars->WantsToBeShown();
        pip->SetActive(isInvited || hasNews);
    }

private:
    ZivozirJarPombleModel *Jars() const { return dynamic_cast<ZivozirJarPombleModel *>(AchievementModel()); }

    void OnSecond() {
        const auto jars = Jars();
        if (!jars || !jars->CanShowComponents() || !IsActiveAndEnabled())
            return;
        if (jars->TimeLeft() < 0) {
            jars->Populate();
            Services::Event()->Dispatch<CheckMapBadges>();
        }
        UpdateProgress();
    }

    Ref<Label> timer;
    Ref<Label> count;
    Ref<SceneObject> countBacking;
    Ref<SceneObject> pip;
};
DESCRIBED_TYPE(ZivozirJarPombleBadge, "Tarrowby.ZivozirJarPombleBadge")

// Shows how many pieces this level has brought for the jars. On the shelf beside the board, the badge is hidden until
// there is one.
class ZivozirJarPombleProgressBadge final : public BaseAchievementProgressBadge {
public:
    using BaseAchievementProgressBadge::Initialize;
    void Initialize(IAchievementModel &model, int32_t context) override {
        BaseAchievementProgressBadge::Initialize(model, context);
        Refresh();
    }
    void Refresh() override {
        const int32_t pieces = Pieces(dynamic_cast<const ZivozirJarPombleModel *>(Model()));
        count->SetText(ToText(pieces));
        Host()->SetActive(pieces > 0 || Context() != ProgressBadgeContext::COLLECTION_SHELF);
    }

    static void Describe(TypeDescription<ZivozirJarPombleProgressBadge> type) {
        type.Base<BaseAchievementProgressBadge>().Fields<&ZivozirJarPombleProgressBadge::count>();
    }

protected:
    bool CanShowContextAchievements(IAchievementModel &model) override {
        return model.IsActive() && BaseAchievementProgressBadge::CanShowContextAchievements(model);
    }
    bool CanShowContextCollectionShelf(IAchievementModel &model) override { return CanShowWinProgress(model); }

private:
    static int32_t Pieces(const ZivozirJarPombleModel *jars) {
        int32_t pieces = 0;
        for (int32_t i = 0; jars && i < jars->ActiveJarsCount(); ++i)
            pieces += jars->CurrentJarProgress(i);
        return pieces;
    }

    Ref<Label> count;
};
DESCRIBED_TYPE(ZivozirJarPombleProgressBadge, "Tarrowby.ZivozirJarPombleProgressBadge")

}
