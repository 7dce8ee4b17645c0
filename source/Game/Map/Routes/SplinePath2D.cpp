/*
 * Stores a path of cubic Bezier segments as one flat list of points, changes it and samples it at
 * even distances. The list runs anchor, control, control, anchor, so dividing a point's index by 3
 * gives the anchor's entry in lockStatus and anchorTypes. Edits first bring those two lists to the
 * right size, then change the points, and last recompute the controls of neighbouring anchors
 * whose status is AUTO.
 */
#include "Game/Map/Routes/SplinePath2D.h"

#include "Foundation/Describe.h"
#include "Foundation/Errors.h"

namespace Pallisk::EditorTools {

using AnchorStatus = SplinePath2D::AnchorStatus;
using AnchorType = SplinePath2D::AnchorType;

// Blends neighbouring points repeatedly until one is left. With the values 0, 0, 1, 1 and t = 0.5,
// the first round gives 0, 0.5, 1, the second 0.25 and 0.75, and the last 0.5.
Vector2 Bezier::EvaluateCubic(const Vector2 &a, const Vector2 &b, const Vector2 &c, const Vector2 &d, float t) {
    const Vector2 p = Math::Lerp(a, b, t), q = Math::Lerp(b, c, t), r = Math::Lerp(c, d, t);
    return Math::Lerp(Math::Lerp(p, q, t), Math::Lerp(q, r, t), t);
}

SplinePath2D::SplinePath2D(const Vector2 &centre, AnchorStatus status, AnchorType type)
    : lockStatus{status, status}, anchorTypes{type, type} {
    const Vector2 start = centre + Vector2(-1, 0), end = centre + Vector2(1, 0);
    // Controls that lie on their anchors make the segment a straight line.
    if (status == AnchorStatus::CORNER)
        points = {start, start, end, end};
    else
        points = {start, centre + Vector2(-0.5f, 0.5f), centre + Vector2(-0.5f, -0.5f), end};
}

std::optional<std::array<Vector2, 4>> SplinePath2D::GetPointsInSegment(int32_t segment) const {
    if (segment < 0 || segment >= SegmentCount())
        return std::nullopt;
    const int32_t i = segment * 3;
    // On a closed path the last segment ends at the first anchor: with six points, segment 1 uses
    // points 3, 4, 5 and 0.
    return std::array{points[i], points[i + 1], points[i + 2], points[LoopIndex(i + 3)]};
}

AnchorStatus SplinePath2D::GetAnchorStatus(int32_t i) const {
    // The cast turns a negative entry number into a huge one, so it also falls back to AUTO.
    return size_t(i / 3) < lockStatus.size() ? lockStatus[i / 3] : AnchorStatus::AUTO;
}

AnchorType SplinePath2D::GetAnchorType(int32_t i) const {
    return size_t(i / 3) < anchorTypes.size() ? anchorTypes[i / 3] : AnchorType::Button;
}

// --- Changing the path ---

void SplinePath2D::CompleteAnchorLists() {
    // Open paths of 4 and 7 points have 2 and 3 anchors; a closed one of 6 points has 2.
    lockStatus.resize((points.size() + 2) / 3);
    anchorTypes.resize(lockStatus.size());
}

void SplinePath2D::AddSegment(const Vector2 &anchor, AnchorStatus status, AnchorType type) {
    CompleteAnchorLists();
    const int32_t last = PointCount() - 1, added = last + 3;
    const Vector2 from = (*this)[last];
    const bool leavesCorner = GetAnchorStatus(last) == AnchorStatus::CORNER, isCorner = status == AnchorStatus::CORNER;
    // Mirrors the control before the last anchor, so the curve goes on without a bend: anchor (1,
    // 0) and control (0.5, 0.5) give (1.5, -0.5). A corner has no direction to continue.
    points.push_back(leavesCorner ? from : from * 2 - (*this)[last - 1]);
    points.push_back(isCorner ? anchor : (from + anchor) / 2);
    points.push_back(anchor);
    if (leavesCorner && !isCorner)
        AutoSetAnchorControlPoints(added);
    if (setControlPointsAutomatically)
        AutoSetAllAffectedControlPoints(added);
    lockStatus.push_back(status);
    anchorTypes.push_back(type);
    ChainAutoSet(added);
}

void SplinePath2D::SplitSegment(const Vector2 &anchor, int32_t segment, AnchorStatus status, AnchorType type) {
    if (segment < 0 || segment >= SegmentCount())
        throw OutOfRangeError("The path has no such segment");
    CompleteAnchorLists();
    const int32_t added = segment * 3 + 3;
    // Inserts two controls with the anchor between them, all at the same place. Splitting segment
    // 0 of points 0 to 3 puts them at 2, 3 and 4, so the old controls stay beside their own
    // anchors. A corner can keep them as they are.
    points.insert(points.begin() + added - 1, 3, anchor);
    lockStatus.insert(lockStatus.begin() + segment + 1, status);
    anchorTypes.insert(anchorTypes.begin() + segment + 1, type);
    if (setControlPointsAutomatically)
        AutoSetAllAffectedControlPoints(added);
    else if (status != AnchorStatus::CORNER)
        AutoSetAnchorControlPoints(added);
    ChainAutoSet(added);
}

void SplinePath2D::SetAnchorStatus(int32_t i, AnchorStatus status, bool keepPoints) {
    using enum AnchorStatus;
    CompleteAnchorLists();
    const Vector2 anchor = (*this)[i];
    const AnchorStatus before = GetAnchorStatus(i);
    if (!keepPoints && status == CORNER)
        SetControls(i, {anchor, anchor});
    else if (!keepPoints && (status == AUTO || before == CORNER || (status == LOCK && before == FREE)))
        AutoSetAnchorControlPoints(i);
    ChainAutoSet(i);
    lockStatus[i / 3] = status;
}

// --- Control points ---

std::array<Vector2, 2> SplinePath2D::CalculateAnchorControlPointsPositions(int32_t anchorNumber,
                                                                           const Vector2 &position) const {
    // An end of an open path has a neighbour on one side only; the other way counts as zero, which
    // puts that control on the anchor.
    const auto wayTo = [&](int32_t i) { return HasPoint(i) ? (*this)[LoopIndex(i)] - position : Vector2(); };
    const Vector2 back = wayTo(anchorNumber * 3 - 3), ahead = wayTo(anchorNumber * 3 + 3);
    // The controls lie on one line through the anchor, each half as far away as the neighbour on
    // its side. An anchor at 0 with neighbours at -2 and 4 gets controls at -1 and 2.
    const Vector2 sum = back.Normalized() - ahead.Normalized();
    const Vector2 direction = sum.Magnitude() > 0.00001f ? sum.Normalized() : sum;
    return {position + direction * back.Magnitude() * 0.5f, position - direction * ahead.Magnitude() * 0.5f};
}

void SplinePath2D::SetControls(int32_t i, const std::array<Vector2, 2> &controls) {
    if (HasPoint(i - 1))
        points.at(LoopIndex(i - 1)) = controls[0];
    if (HasPoint(i + 1))
        points.at(LoopIndex(i + 1)) = controls[1];
}

void SplinePath2D::AutoSetAnchorControlPoints(int32_t i) {
    SetControls(i, CalculateAnchorControlPointsPositions(i / 3, (*this)[i]));
}

void SplinePath2D::AutoSetAllAffectedControlPoints(int32_t i) {
    // An anchor's controls depend on both neighbours, so a moved or new anchor affects the anchors
    // beside it as well.
    for (const int32_t affected : {i - 3, i, i + 3}) {
        if (HasPoint(affected))
            AutoSetAnchorControlPoints(LoopIndex(affected));
    }
    AutoSetStartAndEndControls();
}

void SplinePath2D::ChainAutoSet(int32_t i) {
    for (const int32_t step : {-3, 3}) {
        // Starts beside i and stops at the first anchor that isn't AUTO, so AUTO anchors beyond
        // that one keep their controls. The walk doesn't wrap round a closed path.
        for (int32_t j = i + step; j >= 0 && j < PointCount() && GetAnchorStatus(j) == AnchorStatus::AUTO; j += step)
            AutoSetAnchorControlPoints(j);
    }
}

void SplinePath2D::AutoSetStartAndEndControls() {
    const size_t count = points.size();
    if (closed || count < 4)
        return;
    points[1] = (points[0] + points[2]) / 2;
    // With one segment, this reads the control that was just set: the values 0, ?, 4, 8 become 0,
    // 2, 5, 8.
    points[count - 2] = (points[count - 1] + points[count - 3]) / 2;
}

// --- Sampling ---

std::vector<Vector2> SplinePath2D::GetEquidistancePoints(float spacing, float resolution) const {
    if (points.empty())
        return {};
    std::vector<Vector2> samples{points[0] + offset};
    Vector2 previous = points[0];
    float carried = 0;
    // Without a positive spacing the inner loop would never end, so only the first point is
    // returned.
    for (int32_t segment = 0; segment < SegmentCount() && spacing > 0; ++segment) {
        const auto [a, b, c, d] = *GetPointsInSegment(segment);
        // Takes the straight distance plus half the length through the controls, a rough measure
        // that sets how finely to divide. A straight corner segment of length 2 gives 3, so 30
        // divisions at resolution 1.
        const float estimate =
            Math::Distance(a, d) + (Math::Distance(a, b) + Math::Distance(b, c) + Math::Distance(c, d)) / 2;
        const int32_t divisions = std::max(1, Math::CeilToInt(estimate * resolution * 10));
        for (int32_t division = 1; division <= divisions; ++division) {
            const Vector2 point = Bezier::EvaluateCubic(a, b, c, d, float(division) / float(divisions));
            const Vector2 back = (previous - point).Normalized();
            // Carries the length since the last sample across divisions and segments. With spacing
            // 1, 0.7 carried and a move of 0.6, a sample falls 0.3 before the point and 0.3 is
            // carried on. What remains at the end gets no sample.
            for (carried += Math::Distance(previous, point); carried >= spacing;) {
                carried -= spacing;
                samples.push_back(point + back * carried + offset);
            }
            previous = point;
        }
    }
    return samples;
}

DESCRIBED_ENUM(AnchorStatus, "Pallisk.EditorTools.SplinePath2D.AnchorStatus", {"AUTO", AnchorStatus::AUTO},
               {"LOCK", AnchorStatus::LOCK}, {"FREE", AnchorStatus::FREE}, {"CORNER", AnchorStatus::CORNER})
DESCRIBED_ENUM(AnchorType, "Pallisk.EditorTools.SplinePath2D.AnchorType", {"Button", AnchorType::Button},
               {"Dot", AnchorType::Dot}, {"InvisibleDot", AnchorType::InvisibleDot},
               {"LandingPad", AnchorType::LandingPad})

void SplinePath2D::Describe(TypeDescription<SplinePath2D> type) {
    // lockStatus and anchorTypes are described apart from the points and may be shorter than the
    // path needs; the getters and CompleteAnchorLists allow for that.
    type.Fields<&SplinePath2D::points, &SplinePath2D::closed, &SplinePath2D::setControlPointsAutomatically,
                &SplinePath2D::offset, &SplinePath2D::lockStatus, &SplinePath2D::anchorTypes>();
}

}
