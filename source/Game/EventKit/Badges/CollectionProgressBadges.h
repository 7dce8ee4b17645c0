#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"

#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// The pieces that were collected in a level, for an event that gathers them. On the shelf beside the board it comes
// with the first one.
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
    // None changes nothing.
    void ShowBlockSprite(Sprite *sprite);

private:
    Ref<Label> progressCountText;
    // Either may be none.
    Ref<Image> blockImage1;
    Ref<Image> blockImage2;
};

}
