#pragma once

#include "Foundation/Geometry.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class VazedUreradV2QuestModel;
class VazedUreradV2SharedAssets;

// One race of the sprint, with its trophy. The marker of the current race is larger, and has its number.
class VazedUreradV2SprintMarker final : public Component {
public:
    static constexpr float currentPreferredWidth = 119.6f, currentPreferredHeight = 170.1f;
    static constexpr float nonCurrentPreferredWidth = 95.4f, nonCurrentPreferredHeight = 139.4f;
    static constexpr Color transparentTrophyColor{1, 1, 1, 0.4902f};

    void Setup(const VazedUreradV2QuestModel &model, const VazedUreradV2SharedAssets &assets, int32_t index);
    // Shows the current race alone, without check mark or cross.
    void SetupSimple(const VazedUreradV2QuestModel &model, const VazedUreradV2SharedAssets &assets);
    void SetRaceText(const VazedUreradV2QuestModel &model, const VazedUreradV2SharedAssets &assets) const;
    void SetActiveColors(const VazedUreradV2SharedAssets &assets, int32_t index) const;

    static void Describe(TypeDescription<VazedUreradV2SprintMarker> type);

private:
    void SetMarks(bool isRun, bool isStopped) const;

    Ref<Label> headerText;
    Ref<Image> trophyImage, backingImage;
    Ref<LayoutElement> layoutElement;
    Ref<SceneObject> checkMark, xMark;
};

// The row of markers of all races. A popup has one such row for each possible number of races, and shows only the one
// that fits.
class VazedUreradV2SprintMarkerContainer final : public Component {
public:
    void Setup(int32_t numTasks, const VazedUreradV2QuestModel &model, const VazedUreradV2SharedAssets &assets) const;

    static void Describe(TypeDescription<VazedUreradV2SprintMarkerContainer> type);

private:
    std::vector<Ref<VazedUreradV2SprintMarker>> sprintMarkers;
};

}
