#pragma once

#include "Foundation/Geometry.h"
#include "Game/Map/Routes/SplinePath2D.h"
#include "Hostside/Scene/Component.h"

namespace Pallisk::EditorTools {

// World adds the position of the route's object, but neither its turn nor its scale.
enum class Space { World, Local };

// A route in the scene. It samples its path at even distances, and tells where a traveller is after a distance or a
// percentage of it.
class EasySplinePath2D final : public Component {
public:
    using AnchorStatus = SplinePath2D::AnchorStatus;
    using AnchorType = SplinePath2D::AnchorType;

    struct AnchorData {
        // The index among all points of the path, of which every third is an anchor.
        int32_t Index = 0;
        Vector3 Position;
        AnchorType Type = AnchorType::Button;
        AnchorStatus Status = AnchorStatus::AUTO;
    };

    SplinePath2D path;
    // If true, each change by the functions below samples the path again.
    bool autoUpdate = true;
    AnchorStatus defaultControlType = AnchorStatus::AUTO;
    float spacing = 0.1f;
    float resolution = 1;
    // If true, the next call of GetPointBy... samples the path again first.
    bool shouldSetUp = false;

    // Creates one segment around the origin. Reset also samples it.
    void CreatePath() { path = SplinePath2D({}, defaultControlType, AnchorType::Button); }
    void Reset();
    void SetUp();

    Vector2 GetPoint(int32_t i, Space space) const { return path[i] + Origin(space); }
    std::vector<Vector2> GetControlPoints(Space space) const { return EveryPoint(1, space); }
    std::vector<Vector2> GetAnchorControlPoints(Space space) const { return EveryPoint(3, space); }
    std::vector<AnchorData> GetAnchorDatas(Space space) const;
    AnchorStatus GetAnchorStatus(int32_t anchorNumber) const { return path.GetAnchorStatus(anchorNumber * 3); }
    AnchorType GetAnchorType(int32_t anchorNumber) const { return path.GetAnchorType(anchorNumber * 3); }

    void ChangeAnchorStatus(int32_t anchorNumber, AnchorStatus status, bool update);
    void AddSegment(const Vector2 &worldPos, AnchorType type) { AddSegment(worldPos, defaultControlType, type); }
    void AddSegment(const Vector2 &worldPos, AnchorStatus status, AnchorType type);
    void SplitSegment(const Vector2 &worldPos, int32_t segment) {
        SplitSegment(worldPos, segment, defaultControlType, AnchorType::Dot);
    }
    void SplitSegment(const Vector2 &worldPos, int32_t segment, AnchorStatus status, AnchorType type);

    // Distances beyond the end give the last sample, or with loop the next lap. A percent is a share from 0 to 1; above
    // 1 the next lap begins, even without loop.
    Vector2 GetPointByDistance(float distance, bool loop, Space space);
    Vector2 GetPointByPercent(float percent, bool loop, Space space);
    float PercentToDistance(float percent) const { return percent * lenght; }
    float DistanceToPercent(float distance) const { return lenght > 0 ? distance / lenght : 0; }
    // From the first sample to the last.
    float GetLenght() const { return lenght; }

    static void Describe(TypeDescription<EasySplinePath2D> type);

protected:
    // Samples the path, as files needn't hold the samples.
    void OnCreated() override;

private:
    Vector2 Origin(Space space) const;
    std::vector<Vector2> EveryPoint(int32_t step, Space space) const;
    void SetUpIfAsked();
    Vector2 FindClosest(float distance) const;

    bool started = false;
    std::vector<Vector2> points;
    // The distance from the start to each sample.
    std::vector<float> distances;
    float lenght = 0;

    // How a tool shows and edits the route.
    float displayScale = 1, curveWidth = 1;
    bool hideControlPoints = false, allwaysVisible = false, selected = false, saveOnPlay = false, hideTool = false;
    Color lineColor, handleLineColor, highlightColor;
    int32_t levelDotsCount = 0;
    Vector2 offset;
    float anchorIconSize = 0, controlIconSize = 0, buttonIconSize = 0, addIconSize = 0;
    float anchorDiameter = 0, buttonDiameter = 0, controlDiameter = 0;
    Vector3 lastScale, lastRotation;
    float snapSizeX = 0, snapSizeY = 0;
};

// Marks a route whose points a tool may write out. Nothing in this program reads the mark.
class SplinePrinter final : public Component {
public:
    static void Describe(TypeDescription<SplinePrinter> type);
};

}
