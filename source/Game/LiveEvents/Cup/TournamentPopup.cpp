#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/LiveEvents/Cup/ITournamentManager.h"
#include "Game/LiveEvents/Cup/TournamentQuestModel.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// Tells the player of his league in a cup. Opens for the cup or one of its races. The subject "promotion" shows the
// texts "cup_promotion_title" and "cup_promotion_text". Without a subject, the popup shows the cup's latest news.
class TournamentPopup final : public BaseEventPopup<EventPopupConfig> {
public:
    static void Describe(TypeDescription<TournamentPopup> type) {
        type.Base<BaseEventPopup<EventPopupConfig>>()
            .Fields<&TournamentPopup::subject, &TournamentPopup::title, &TournamentPopup::body,
                    &TournamentPopup::leagueImage, &TournamentPopup::leagueImages>();
    }

protected:
    void Initialize() override {
        const ServiceRef<ITournamentManager> cups;
        const auto *cup = dynamic_cast<const TournamentQuestModel *>(Model());
        if (!cup)
            cup = dynamic_cast<const TournamentQuestModel *>(cups->GetModelByPvpEventId(EventId()));
        if (!cup)
            return;
        const int32_t league = cups->GetLeagueRankRaw(cup->Id());
        const std::string key = "cup_" + (subject.empty() ? SubjectOf(cup->news) : subject);
        const auto translation = Services::Translation();
        title->SetText(translation->Translate(key + "_title"));
        body->SetText(translation->Translate(key + "_text", translation->Translate("cup_league_" + ToText(league))));
        if (size_t(league) < leagueImages.size())
            leagueImage->SetSprite(leagueImages[size_t(league)].Get());
    }

private:
    static std::string SubjectOf(const TournamentQuestModel::News &news) {
        const bool isAhead = news.TournamentStatus == Tournaments::STATUS_ENCOURAGE;
        return isAhead ? "near_" + news.EncouragementStatus : news.TournamentStatus;
    }

    std::string subject;
    Ref<Label> title;
    Ref<Label> body;
    Ref<Image> leagueImage;
    // From the lowest league on.
    std::vector<Ref<Sprite>> leagueImages;
};
DESCRIBED_TYPE(TournamentPopup, "Tarrowby.TournamentPopup")

}
