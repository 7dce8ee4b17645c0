/*
 * Sets the members that a clip's tracks name to their values at a given time, and makes the clip's
 * method calls that fall due. Apply() and Add() get their tracks from Bind(), which looks them up
 * once until Clear() and notes places in a list of members that all clips share. The pose number
 * kept there tells whether an earlier clip has already set a member in this pose, so Begin() must
 * come before the clips of each pose.
 */
#include "Hostside/Animation/ClipRig.h"

#include "Foundation/FieldType.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Transform.h"

#include <algorithm>

namespace Hostside {

// A switch takes its key's value unblended, since nothing lies between its states.
static Numbers ValueAt(const ClipTrack &track, const AnimatedMember &member, float time) {
    const Numbers value = member.IsSwitch() ? track.KeyAt(time).value : track.ValueAt(time);
    return track.count == 1 ? member.Spread(value[0]) : value;
}

void ClipRig::Apply(SceneObject &object, const AnimationClip &clip, float time, float weight, float previousWeight) {
    if (weight <= 0)
        return;
    const std::vector<Bound> &tracks = Bind(object, clip);
    // Setting a member may call code that clears the rig: then the loop ends.
    const uint32_t present = clearings;
    // The clearings are compared first, because Clear() destroys the tracks, which then can't even
    // be asked for their size.
    for (size_t i = 0; present == clearings && i < tracks.size(); ++i) {
        const auto [track, index] = tracks[i];
        const AnimatedMember member = members[index].member;
        // Marks the member as set in this pose. If Begin() has made the pose 1, the first clip
        // finds 0 here and the second finds 1, so only the second lies over another.
        const bool liesOverOther = std::exchange(members[index].pose, pose) == pose;
        if (track->count == 0) {
            member.SetSprite(track->KeyAt(time).sprite);
            continue;
        }
        const Numbers value = ValueAt(*track, member, time);
        if (weight >= 1 || member.IsSwitch()) {
            member.Set(value);
            continue;
        }
        // The animated member's value without this clip. It is read only when the fade begins or another clip has just
        // set it, as the member otherwise holds the last blend.
        Numbers &below = members[index].below;
        // Reading the member at every call would take the last blend as the base, and the value
        // would creep towards the clip's even at a constant weight.
        if (liesOverOther || previousWeight <= 0)
            below = member.Get();
        member.Set(member.Between(below, value, weight));
    }
}

void ClipRig::Add(SceneObject &object, const AnimationClip &clip, float time, float weight) {
    const std::vector<Bound> &tracks = Bind(object, clip);
    const uint32_t present = clearings;
    for (size_t i = 0; present == clearings && i < tracks.size(); ++i) {
        const auto [track, index] = tracks[i];
        const AnimatedMember member = members[index].member;
        if (track->count == 0 || member.IsSwitch())
            continue;
        const Numbers start = ValueAt(*track, member, 0);
        const Numbers now = ValueAt(*track, member, time);
        // Starting from the initial value keeps the change from piling up frame by frame. With an
        // initial value of 5, a track that went from 2 to 3 and a weight of 0.5, the member gets
        // 5.5.
        Numbers value = std::exchange(members[index].pose, pose) == pose ? member.Get() : members[index].initial;
        for (size_t n = 0; n < value.size(); ++n)
            value[n] += (now[n] - start[n]) * weight;
        member.Set(value);
    }
}

// Both lists must go together, as the tracks hold places in the list of members.
void ClipRig::Clear() {
    clips.clear();
    members.clear();
    ++clearings;
}

const std::vector<ClipRig::Bound> &ClipRig::Bind(SceneObject &object, const AnimationClip &clip) {
    const auto known = std::ranges::find_if(clips, [&](const BoundClip &bound) { return bound.clip == &clip; });
    if (known != clips.end())
        return known->tracks;

    // A deque that grows at its end leaves its elements in place, so references to the tracks of
    // other clips stay valid.
    BoundClip &bound = clips.emplace_back(BoundClip{&clip, {}});
    for (const ClipTrack &track : clip.Tracks()) {
        const Transform *place =
            track.object.empty() ? object.GetTransform() : object.GetTransform()->Find(track.object);
        const AnimatedMember member = place ? AnimatedMember::Find(*place->Host(), track.member) : AnimatedMember();
        const bool fits = member && (track.count == member.Count() || (track.count == 1 && member.Count() > 1));
        if (fits)
            bound.tracks.push_back({&track, IndexOf(member)});
        else
            clip.Warn("\"" + object.Name() + "\" has no " + (track.object.empty() ? "" : track.object + ": ") +
                      track.member + " that could take these values");
    }
    return bound.tracks;
}

// Clips that move the same member share one entry, whose initial value dates from the first
// lookup.
size_t ClipRig::IndexOf(const AnimatedMember &member) {
    const auto known = std::ranges::find(members, member, &Moved::member);
    if (known != members.end())
        return size_t(known - members.begin());
    const Numbers initial = member.Get();
    members.push_back({member, initial, initial});
    return members.size() - 1;
}

// --- Method calls from clips ---

// The argument for a method that a clip calls, chosen by the type of the method's parameter.
static Value ArgumentOf(const ClipCall &call, const std::type_info &parameter) {
    if (parameter == typeid(ClipCall))
        return Value::Box(call);
    if (parameter == typeid(std::string))
        return call.text;
    if (parameter == typeid(float) || parameter == typeid(double))
        return call.amount;
    if (parameter == typeid(int) || parameter == typeid(bool) || EnumType::Find(parameter))
        return call.number;
    return ToValue(call.object.Get());
}

static void MakeCall(const SceneObject &object, const AnimationClip &clip, const ClipCall &call) {
    if (!CallComponents(object, call.method, [&](const std::type_info &type) { return ArgumentOf(call, type); }))
        clip.Warn("No component of \"" + object.Name() + "\" has the method " + call.method);
}

// Leaving out `after` but including `upTo` means that ranges which follow each other make a call
// on their border once. A called method may destroy the object or the clip, so both are checked
// before each call.
static void MakeCallsBetween(const SceneObject &object, const AnimationClip &clip, double after, double upTo) {
    const Ref<const SceneObject> present = &object;
    const Ref<const AnimationClip> played = &clip;
    for (size_t i = 0; present && played && i < clip.Calls().size(); ++i) {
        const ClipCall &call = clip.Calls()[i];
        if (call.time > after && call.time <= upTo)
            MakeCall(object, clip, call);
    }
}

void MakeCalls(const SceneObject &object, const AnimationClip &clip, double after, double upTo, ClipWrap wrap) {
    const double length = clip.Length();
    if (clip.Calls().empty() || upTo <= after)
        return;
    if (!AnimationClip::Loops(wrap) || length <= 0)
        return MakeCallsBetween(object, clip, after, upTo);
    // A time on the border belongs to the round that ends there. With a length of 2, going from
    // 1.5 to 4.5 leads from round 0 to round 2: calls after 1.5 up to 2 are made, then those up to
    // 0.5.
    const double firstRound = std::max(0.0, std::ceil(after / length) - 1);
    const double lastRound = std::max(0.0, std::ceil(upTo / length) - 1);
    if (firstRound == lastRound)
        return MakeCallsBetween(object, clip, after - firstRound * length, upTo - firstRound * length);
    const Ref<const AnimationClip> played = &clip;
    MakeCallsBetween(object, clip, after - firstRound * length, length);
    // Starting at -1 includes the calls at time 0.
    if (played)
        MakeCallsBetween(object, clip, -1, upTo - lastRound * length);
}

}
