#pragma once

#include "Game/Map/Island/IslandDictionary.h"

#include "Engine/UI/Lists/DynamicScrollObject.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct IslandProgressData final : Norvex::IDynamicScrollData {
    explicit IslandProgressData(const IslandDictionary::IslandHeader &header) : header(header) {}

    IslandDictionary::IslandHeader header;
};

// A player's picture beside an island, with his airship.
class IslandProgressMugshot final : public Component {
public:
    void Show(const std::string &userId, const std::string &airshipKey);

    static void Describe(TypeDescription<IslandProgressMugshot> type);

private:
    Ref<Image> mugshot;
    Ref<Transform> airshipAttachmentPoint;
};

// One island in the list of all: its picture, name and stars and, for a player who is logged in to the social network,
// who is where on it. A tap takes the map to the island.
class IslandProgressObject final : public Norvex::AbstractDynamicScrollObject, public IPointerClickHandler {
public:
    void UpdateDynamicScrollObject(const Norvex::ScrollItem &data, int index) override;
    void ResetDynamicScrollObject() override;

    void OnPointerClick(PointerEvent &event) override;
    // Called by the button with the island's best player.
    void OnKOTIButton();

    static void Describe(TypeDescription<IslandProgressObject> type);

protected:
    void OnCreated() override;

private:
    // Nullopt if the stars of a level that was won are no longer known.
    std::optional<int32_t> CountStars() const;
    void ShowStars(const std::optional<int32_t> &earned) const;
    void UpdateKOTIPicture(int32_t islandId);
    void UpdateFriendImage(int32_t islandId);
    void UpdatePlayerImage(int32_t islandId);
    // Portraits stand on the left and the right in turn, as high as the level lies on the island.
    IslandProgressMugshot &GetPortrait(int32_t level);
    void DestroyPortraits();
    Routine WaitForLoad();
    Routine FadeInSprite(double seconds);

    Ref<Label> islandName;
    Ref<Label> starText;
    Ref<Image> islandImage;
    Ref<Image> cloudImage;
    double fadeInDurationSeconds = 1;
    Ref<SceneObject> islandKing;
    Ref<Image> islandKingImage;
    // The templates of the portraits. The right one stands as high as the island's first level, the left one as high as
    // the island's end. All portraits are placed between these heights.
    Ref<IslandProgressMugshot> progressPortraitLeft;
    Ref<IslandProgressMugshot> progressPortraitRight;
    Ref<SceneObject> firstIslandPip;
    Ref<Image> standardStarBox;
    Ref<Image> completedStarBox;
    Ref<Image> completionTrophy;

    std::optional<IslandDictionary::IslandHeader> islandData;
    std::vector<Ref<IslandProgressMugshot>> progressPortraits;
    bool isLeft = false;
    Ref<Sprite> defaultIslandTexture;
    Ref<Sprite> defaultMugSprite;
    Routine loading;
};

}
