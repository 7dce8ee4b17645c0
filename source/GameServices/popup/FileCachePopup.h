#pragma once

#include "GameServices/popup/BasePopup.h"
#include "Hostside/Canvas/Image.h"

namespace gs::popup {

// Shows images and buttons in a window: {"width": 600, "height": 400, "assets": [{"type": "img", "url": "..."}, ...]}.
class FileCachePopup final : public BasePopup {
public:
    static void Describe(TypeDescription<FileCachePopup> type);

    // Also scales the assets.
    void SetScale(double value) override;
    void click(const std::string &buttonId) override { RaiseClick({buttonId}); }
    void show() override;
    void hide() override;
    bool hasDisplayObject() const override { return true; }

protected:
    void buildAll() override;
    void DisposeAssets() override;

private:
    // An asset, and the components that show it.
    struct Piece {
        std::unique_ptr<BaseAsset> asset;
        Ref<RawImage> image;
        Ref<Hostside::Button> button;
    };

    void OnUpdate() override;
    // Updates the positions and pictures of the assets.
    void Draw();
    Piece Build(const Dictionary &description);
    RectTransform &Window();

    Ref<RectTransform> windowObject;
    Rect window;
    std::vector<Piece> pieces;
    bool popupVisible = false;
    bool disposed = false;
};

// Stands for a popup that another part of the game shows.
class SocialPanelPopup final : public BasePopup {
public:
    static void Describe(TypeDescription<SocialPanelPopup> type);

    void click(const std::string &) override {}
    void show() override {}
    void hide() override {}
    bool hasDisplayObject() const override { return false; }

protected:
    void buildAll() override {}
    void DisposeAssets() override;

private:
    bool disposed = false;
};

}
