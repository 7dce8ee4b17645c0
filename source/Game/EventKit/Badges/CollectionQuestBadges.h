#pragma once

#include "Game/EventKit/Badges/CountingEventBadge.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// The badge of an event in which one kind of piece is collected: it shows that piece.
class DefaultCollectionQuestBadge : public BaseEventBadge {
public:
    static void Describe(TypeDescription<DefaultCollectionQuestBadge> type);

protected:
    void Initialize() override;
    virtual void InitializeBlockSprite();
    // Null leaves the image hidden.
    void ShowBlockSprite(Sprite *sprite);

    // Null for another kind of event.
    IBaseCollectionEvent *Collection() const { return dynamic_cast<IBaseCollectionEvent *>(EventModel()); }

private:
    Ref<Image> image;
};

// The badge of a collection quest that also shows how many pieces were collected.
class CountingCollectionQuestBadge : public CountingEventBadge<DefaultCollectionQuestBadge> {
public:
    static void Describe(TypeDescription<CountingCollectionQuestBadge> type) { type.Base<CountingEventBadge>(); }

protected:
    std::optional<EventBadgeCount> GetCount() const override;
};

}
