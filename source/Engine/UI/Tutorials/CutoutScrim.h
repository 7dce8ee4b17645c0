#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Norvex {

// Darkens what the main camera sees behind a place in the sorting order, except for holes over chosen buttons, which it
// keeps where the buttons are. Touches go through it.
class CutoutScrim final : public Component {
public:
    // The callback comes when it is dark. A later call takes the place of one that has not come to its end.
    void Show(std::string_view sortingLayerName, int32_t sortingOrder, Action onComplete = {});
    void Hide(Action onComplete = {});

    // In the shape of the button's image. A button has one hole.
    void AddCutout(const Button &button);
    void RemoveCutout(const Button &button);

    static void Describe(TypeDescription<CutoutScrim> type);

private:
    struct Cutout {
        Ref<Image> leader;
        Ref<SpriteMask> hole;
    };

    void OnLateUpdate() override;
    void FadeTo(const Color &color, Action onComplete);
    void Follow(const Camera &camera);
    void Follow(const Cutout &cutout) const;

    // With a picture of one unit that is masked from outside.
    Ref<SpriteRenderer> image;
    float duration = 0.2f;
    Color shownColor{0, 0, 0, 0.6f};

    std::vector<Cutout> cutouts;
};

// The one scrim that all screens share. It is made when it is first needed.
class CutoutScrimBinding final : public DataAsset {
public:
    bool HasInstance() const { return instance != nullptr; }
    CutoutScrim &Instance();

    static void Describe(TypeDescription<CutoutScrimBinding> type);

private:
    Ref<CutoutScrim> scrimTemplate;
    Ref<CutoutScrim> instance;
};

}
