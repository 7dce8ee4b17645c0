/*
 * Shows the progress of the event as a filled bar and as a text, both from the same Progress value
 * so that they agree.
 */
#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::IQuestModel;

// The badge of the macaron tower, which grows with the collected pieces.
class RadovevIrevQuestBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<RadovevIrevQuestBadge> type) {
        type.Base<BaseEventBadge>().Fields<&RadovevIrevQuestBadge::progressBar, &RadovevIrevQuestBadge::progressText>();
    }

protected:
    void UpdateProgress() override {
        // The model has to offer both interfaces, one for the progress and one for the amount. If
        // either is missing, bar and text keep what they showed before.
        const auto *quest = dynamic_cast<const IQuestModel *>(EventModel());
        const auto *event = dynamic_cast<const ICollectionEvent *>(EventModel());
        if (!quest || !event)
            return;
        progressBar->SetFillAmount(quest->Progress());
        progressText->SetText(EventBadgeCount::OfProgress(quest->Progress(), event->Amount()).Text());
    }

private:
    Ref<Norvex::FilledSlicedImage> progressBar;
    Ref<Label> progressText;
};
DESCRIBED_TYPE(RadovevIrevQuestBadge, "Tarrowby.RadovevIrevQuestBadge")

}
