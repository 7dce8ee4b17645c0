#include "Game/EventKit/Badges/CollectionQuestBadges.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/UI/Sprites/BlockSpriteUtility.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::IQuestModel;

void DefaultCollectionQuestBadge::Initialize() {
    BaseEventBadge::Initialize();
    InitializeBlockSprite();
}

void DefaultCollectionQuestBadge::InitializeBlockSprite() {
    if (const ICollectionEvent *event = Collection())
        BlockSpriteUtility::GetSpriteByBlock(Norvex::ServiceRef<ILevelDataPayload>()->DefaultBoardDefinition(),
                                             event->ObjectType(), event->Variant(),
                                             Delegate(this, &DefaultCollectionQuestBadge::ShowBlockSprite));
}

void DefaultCollectionQuestBadge::ShowBlockSprite(Sprite *sprite) {
    if (!sprite)
        return;
    image->SetSprite(sprite);
    image->Host()->SetActive(true);
}

std::optional<EventBadgeCount> CountingCollectionQuestBadge::GetCount() const {
    const auto *quest = dynamic_cast<const IQuestModel *>(EventModel());
    const ICollectionEvent *event = Collection();
    return quest && event ? std::optional(EventBadgeCount::OfProgress(quest->Progress(), event->Amount()))
                          : std::nullopt;
}

// Pieces that are collected in the order of the events' own counting.
class RadovevIrevQuestBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<RadovevIrevQuestBadge> type) {
        type.Base<BaseEventBadge>()
            .Field<&RadovevIrevQuestBadge::progressBar>("progressBar")
            .Field<&RadovevIrevQuestBadge::progressText>("progressText");
    }

protected:
    void UpdateProgress() override {
        const auto *quest = dynamic_cast<const IQuestModel *>(EventModel());
        const auto *event = dynamic_cast<const ICollectionEvent *>(EventModel());
        if (!quest || !event)
            return;
        progressBar->SetFillAmount(quest->Progress());
        progressText->SetText(EventBadgeCount{event->GetCount(false), event->Amount()}.Text());
    }

private:
    Ref<Norvex::FilledSlicedImage> progressBar;
    Ref<Label> progressText;
};

// The stars of won levels.
class StarBiscaneQuestBadge final : public CountingCollectionQuestBadge {
public:
    static void Describe(TypeDescription<StarBiscaneQuestBadge> type) { type.Base<CountingCollectionQuestBadge>(); }
};

// A race for the most pieces.
class SweetRacePVPBadge final : public DefaultCollectionQuestBadge {
public:
    static void Describe(TypeDescription<SweetRacePVPBadge> type) { type.Base<DefaultCollectionQuestBadge>(); }
};

void DefaultCollectionQuestBadge::Describe(TypeDescription<DefaultCollectionQuestBadge> type) {
    type.Base<BaseEventBadge>().Field<&DefaultCollectionQuestBadge::image>("image");
}
DESCRIBED_TYPE(DefaultCollectionQuestBadge, "Tarrowby.DefaultCollectionQuestBadge")
DESCRIBED_TYPE(RadovevIrevQuestBadge, "Tarrowby.RadovevIrevQuestBadge")
DESCRIBED_TYPE(StarBiscaneQuestBadge, "Tarrowby.StarBiscaneQuestBadge")
DESCRIBED_TYPE(SweetRacePVPBadge, "Tarrowby.SweetRacePVPBadge")

}
