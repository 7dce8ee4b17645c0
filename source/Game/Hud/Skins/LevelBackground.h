#pragma once

#include "Game/Hud/Skins/DifficultySkins.h"

#include "Hostside/Canvas/CanvasGroup.h"

namespace Norvex {
class IEventModel;
}

// What lies between the island and the board, by the world that the player is in.
namespace Tarrowby {

// The binder of what dresses the level's background.
class LevelCanvasBgUISkinContainer final : public Norvex::AbstractComponentBinder {
public:
    static void Describe(TypeDescription<LevelCanvasBgUISkinContainer> type);
};

// The background of one world, in the colour of the difficulty, or the one that a live event brings.
class LevelCanvasBgUISkin final : public ColorUIDifficultySkinComponent {
public:
    void Bind() override;
    void Unbind() override;
    // Whether an event has one. Of several, that of the event which comes first by its priority.
    bool TryLoadEventBackground();

    static void Describe(TypeDescription<LevelCanvasBgUISkin> type);

private:
    void ShowEventBackground(const SceneObject *background, const std::string &eventId);
    void RemoveEventBackground();

    int32_t requiredWorldType = 0;
    Ref<CanvasGroup> canvasGroup;
    bool loadEventBackgroundGO = false;
    Ref<RectTransform> backgroundGOParentRect;

    // Of the event whose background is shown, or on its way.
    std::optional<std::string> eventToBind;
    Ref<SceneObject> instantiatedGameBackgroundGO;
    Ref<Norvex::BindableModelComponent<Norvex::IEventModel *>> abstractEventBindableComponent;
};

// They drift in every world but the tier challenge.
class LevelBackgroundClouds final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LevelBackgroundClouds> type);
};

// Makes a group transparent outside some worlds.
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
