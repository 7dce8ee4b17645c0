#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"

#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// Shows how many pieces a level has brought for an event that collects them. Beside the board, the badge appears with
// the first piece.
class DefaultCollectionProgressBadge : public BaseEventProgressBadge {
public:
    using BaseEventProgressBadge::Initialize;
    void Initialize(Norvex::IEventModel &model, int32_t context) override;
    void Refresh() override;

    static void Describe(TypeDescription<DefaultCollectionProgressBadge> type);

protected:
    bool CanShowContextCollectionShelf(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }
    bool CanShowLoseProgress(Norvex::IEventModel &model) override;

    virtual void LoadBlockSprite(const IBaseCollectionEvent &event);
    // Null changes nothing.
    void ShowBlockSprite(Sprite *sprite);

private:
    Ref<Label> progressCountText;
    // Either may be null.
    Ref<Image> blockImage1;
    Ref<Image> blockImage2;
};

}
