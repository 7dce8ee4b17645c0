#pragma once

#include "Game/Hud/Skins/DifficultySkins.h"

#include "Hostside/Canvas/CanvasGroup.h"

namespace Norvex {
class IEventModel;
}

// The background of the board, in front of the island. It depends on the world that the player is in.
namespace Tarrowby {

class LevelCanvasBgUISkinContainer final : public Norvex::AbstractComponentBinder {
public:
    static void Describe(TypeDescription<LevelCanvasBgUISkinContainer> type);
};

// The background of one world, in the colour of the difficulty. A live event can show its own background instead.
class LevelCanvasBgUISkin final : public ColorUIDifficultySkinComponent {
public:
    void Bind() override;
    void Unbind() override;
    // Returns whether an event has a background. Of several, the one with the lowest priority value counts.
    bool TryLoadEventBackground();

    static void Describe(TypeDescription<LevelCanvasBgUISkin> type);

private:
    void ShowEventBackground(const SceneObject *background, const std::string &eventId);
    void RemoveEventBackground();

    int32_t requiredWorldType = 0;
    Ref<CanvasGroup> canvasGroup;
    bool loadEventBackgroundGO = false;
    Ref<RectTransform> backgroundGOParentRect;

    // The event whose background is shown, or being loaded.
    std::optional<std::string> eventToBind;
    Ref<SceneObject> instantiatedGameBackgroundGO;
    Ref<Norvex::BindableModelComponent<Norvex::IEventModel *>> abstractEventBindableComponent;
};

// Shows clouds in every world but the tier challenge.
class LevelBackgroundClouds final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LevelBackgroundClouds> type);
};

// Makes its canvas group transparent in all worlds but those of validWorldTypes.
class LevelCanvasWorldTypeValidator final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LevelCanvasWorldTypeValidator> type);

private:
    std::vector<int32_t> validWorldTypes;
    Ref<CanvasGroup> canvasGroup;
};

}
