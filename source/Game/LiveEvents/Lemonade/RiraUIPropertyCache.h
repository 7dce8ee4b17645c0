#pragma once

#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"

namespace Norvex {
struct PopupDisplayedEvent;
}

namespace Tarrowby {

// Resets a part of Rira's popup to its state at the first showing, after clips have moved it.
class RiraUIPropertyCache final : public Component {
public:
    bool Cached() const { return cached; }
    void ClearCache() { cached = false; }
    void Cache();
    void LoadCached() const;

    static void Describe(TypeDescription<RiraUIPropertyCache> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnPopupDisplayed(Norvex::PopupDisplayedEvent &event);

    // Either may be null.
    Ref<CanvasGroup> canvasGroup;
    Ref<RectTransform> rectTransform;
    Ref<Image> image;

    float canvasGroupAlpha = 0;
    // Relative to the parent, so that it also fits a screen that has been turned.
    Vector3 rectTransformPosition;
    Vector3 rectTransformScale;
    float rectTransformTop = 0;
    float rectTransformBottom = 0;
    Color imageColor;
    bool cached = false;
};

}
