/*
 * Records the look of a UI element when Rira's popup is first displayed and writes it back at each
 * later display. The component listens for the display event only while it is enabled. ClearCache
 * makes the next display record afresh instead of restoring.
 */
#include "Game/LiveEvents/Lemonade/RiraUIPropertyCache.h"

#include "Game/LiveEvents/Lemonade/RiraMainPopupController.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void RiraUIPropertyCache::OnEnabled() {
    Services::Event()->AddEventHandler<PopupDisplayedEvent>(this, &RiraUIPropertyCache::OnPopupDisplayed);
}
void RiraUIPropertyCache::OnDisabled() {
    Services::Event()->RemoveEventHandler<PopupDisplayedEvent>(this, &RiraUIPropertyCache::OnPopupDisplayed);
}

void RiraUIPropertyCache::OnPopupDisplayed(PopupDisplayedEvent &event) {
    // The event is sent for other popups too. The cast gives null for them, and they must neither
    // record nor restore anything.
    if (!dynamic_cast<RiraMainPopupController *>(event.Popup))
        return;
    if (cached)
        LoadCached();
    else
        Cache();
}

void RiraUIPropertyCache::Cache() {
    if (canvasGroup)
        canvasGroupAlpha = canvasGroup->Alpha();
    if (rectTransform) {
        rectTransformPosition = rectTransform->LocalPosition();
        rectTransformScale = rectTransform->LocalScale();
        rectTransformTop = rectTransform->OffsetMax().y;
        rectTransformBottom = rectTransform->OffsetMin().y;
    }
    if (image)
        imageColor = image->Color();
    // Stays false if no target is set, as there is nothing to restore then.
    cached = canvasGroup || rectTransform || image;
}

void RiraUIPropertyCache::LoadCached() const {
    // Before the first recording the stored values are just defaults. Restoring them would set the
    // alpha to 0 and make the group invisible.
    if (!cached)
        return;
    if (canvasGroup)
        canvasGroup->SetAlpha(canvasGroupAlpha);
    if (rectTransform) {
        rectTransform->SetLocalPosition(rectTransformPosition);
        rectTransform->SetLocalScale(rectTransformScale);
        // Only the top and bottom edges are put back. The x values are read from the current
        // offsets and written back unchanged.
        rectTransform->SetOffsetMax({rectTransform->OffsetMax().x, rectTransformTop});
        rectTransform->SetOffsetMin({rectTransform->OffsetMin().x, rectTransformBottom});
    }
    if (image)
        image->SetColor(imageColor);
}

void RiraUIPropertyCache::Describe(TypeDescription<RiraUIPropertyCache> type) {
    type.Base<Component>()
        .Fields<&RiraUIPropertyCache::canvasGroup, &RiraUIPropertyCache::rectTransform, &RiraUIPropertyCache::image>();
}
DESCRIBED_TYPE(RiraUIPropertyCache, "Tarrowby.RiraUIPropertyCache")

}
