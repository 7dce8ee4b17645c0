/*
 * Loads animation clips and computes what they show at a given time. While a file is read,
 * ClipTracksField hands the entry "animate" to TrackReader, which builds one track per member,
 * with sorted keys and ready slopes. OnLoaded then sorts the calls and, if need be, derives the
 * length from both. For playing, TimeWithin turns the time played into a time within the clip, and
 * ValueAt or KeyAt looks that up in a track.
 */
#include "Hostside/Animation/AnimationClip.h"

#include "Foundation/Describe.h"
#include "Foundation/Geometry.h"
#include "Foundation/Numbers.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

namespace Hostside {

DESCRIBED_ENUM(ClipWrap, "Hostside.ClipWrap", {"Default", ClipWrap::Default}, {"Once", ClipWrap::Once},
               {"Loop", ClipWrap::Loop}, {"PingPong", ClipWrap::PingPong}, {"Hold", ClipWrap::Hold})

void ClipCall::Describe(TypeDescription<ClipCall> type) {
    type.Field<&ClipCall::time>("at")
        .Field<&ClipCall::method>("call")
        .Field<&ClipCall::number>("int")
        .Field<&ClipCall::amount>("float")
        .Fields<&ClipCall::text, &ClipCall::object>();
}

void AnimationClip::Describe(TypeDescription<AnimationClip> type) {
    type.Base<DataAsset>()
        .Fields<&AnimationClip::length, &AnimationClip::wrap>()
        .Field<&AnimationClip::tracks>("animate")
        .Fields<&AnimationClip::calls>();
}
DESCRIBED_TYPE(AnimationClip, "Hostside.AnimationClip")

void AnimationClip::OnLoaded() {
    toldProblems.clear();
    std::ranges::stable_sort(calls, {}, &ClipCall::time);
    if (length > 0)
        return;
    // Keys up to 0.6 and a call at 0.8 give a length of 0.8. Taking the last key relies on each
    // track having keys in the order of time.
    for (const ClipTrack &track : tracks)
        length = std::max(length, track.keys.back().time);
    if (!calls.empty())
        length = std::max(length, calls.back().time);
}

void AnimationClip::Warn(const std::string &problem) const {
    if (toldProblems.insert(problem).second)
        Console::Warning("Clip \"" + Name() + "\": " + problem);
}

float AnimationClip::TimeWithin(double time, ClipWrap wrap) const {
    // Only the parameter counts here, not the clip's own wrap, and Default stops at the end like
    // Once. A length of 0 must not reach the division below.
    if (!Loops(wrap) || length <= 0)
        return float(std::clamp(time, 0.0, double(length)));
    // Exactly at the end of a round the clip shows its end, not its beginning.
    const double round = std::ceil(time / length) - 1;
    // With a length of 2, a time of 4 is in round 1 at place 2, the end. Time 0 would fall into
    // round -1 and show the end, hence its special case. PingPong runs odd rounds backwards: 2.5
    // is at place 0.5 and gives 1.5.
    const auto place = float(time == 0 ? 0 : time - round * length);
    return wrap == ClipWrap::PingPong && std::fmod(round, 2) != 0 && time != 0 ? length - place : place;
}

// --- Values over time ---

size_t ClipTrack::KeyAfter(float time) const {
    // A key exactly at this time counts as passed. So the two keys in ValueAt never have the same
    // time, and its division is by more than 0.
    return size_t(std::ranges::upper_bound(keys, time, {}, &Key::time) - keys.begin());
}

Numbers ClipTrack::ValueAt(float time) const {
    const size_t next = KeyAfter(time);
    if (next == 0)
        return keys.front().value;
    if (next == keys.size())
        return keys.back().value;
    const Key &from = keys[next - 1];
    const Key &to = keys[next];
    const float length = to.time - from.time;
    const float part = (time - from.time) / length;
    // The ease belongs to the key that is approached. Eases that overshoot, such as OutBack, need
    // the unclamped interpolation.
    const float way = Eased(to.ease, part);
    Numbers value;
    for (size_t i = 0; i < value.size(); ++i)
        value[i] = Math::LerpUnclamped(from.value[i], to.value[i], way);
    // Adds the slopes of both keys to the eased way. The addition is 0 at the keys themselves, so
    // their values are still met exactly. Halfway through one second, from slope 0 to slope 1, it
    // is 0.5 * 0.5 * (0 - 0.5) = -0.125.
    if (to.ease == EaseKind::Smooth) {
        const float rest = 1 - part;
        for (size_t i = 0; i < value.size(); ++i)
            value[i] += part * rest * length * (rest * from.slope[i] - part * to.slope[i]);
    }
    return value;
}

const ClipTrack::Key &ClipTrack::KeyAt(float time) const {
    const size_t next = KeyAfter(time);
    return keys[next == 0 ? 0 : next - 1];
}

// --- Files ---

namespace {

// Reads the entry "animate" of a clip's file: objects, their members, and the keys of each.
class TrackReader {
public:
    TrackReader(ReadContext &context, ClipTracks &tracks) : context(context), tracks(tracks) {}

    void ReadObjects(const Value &value) {
        ForEachEntry(value, [this](std::string_view path, const Value &members) {
            ForEachEntry(members, [&](std::string_view member, const Value &keys) {
                ClipTrack track{path == "." ? std::string() : std::string(path), std::string(member)};
                ForEachEntry(keys, [&](std::string_view time, const Value &key) { ReadKey(time, key, track); });
                // A member without a single valid key is dropped, because ValueAt, KeyAt and
                // OnLoaded take keys from a track without checking for an empty one.
                if (!track.keys.empty())
                    tracks.push_back(Finished(std::move(track)));
            });
        });
    }

private:
    template <typename F>
    void ForEachEntry(const Value &value, const F &action) {
        if (!value.IsDictionary())
            return context.Report("Expected entries in braces");
        for (const auto &[key, entry] : value.AsDictionary()) {
            const ReadContext::Step step(context, key);
            action(key, entry);
        }
    }

    void ReadKey(std::string_view text, const Value &value, ClipTrack &track) {
        const size_t space = text.find(' ');
        const std::optional<float> time = TryParse<float>(text.substr(0, space));
        const std::optional<EaseKind> ease =
            space == std::string_view::npos ? EaseKind::Smooth : ParseEnum<EaseKind>(text.substr(space + 1));
        if (!time || !ease || *time < 0)
            return context.Report("Expected a time in seconds, and perhaps an ease: \"0.5 OutBack\"");
        ClipTrack::Key key{*time, *ease};
        const std::optional<int> count = ReadValue(value, track, key);
        // The first valid key sets the count: after "white" with its four numbers, a plain 0.5 is
        // reported and left out.
        if (count && !track.keys.empty() && *count != track.count)
            return context.Report("All keys of a member need values of one kind");
        if (count) {
            track.count = *count;
            track.keys.push_back(key);
        }
    }

    // Returns how many numbers the value has; nullopt if it was reported as faulty.
    std::optional<int> ReadValue(const Value &value, const ClipTrack &track, ClipTrack::Key &key) {
        // The member's real type isn't known here, so its name marks a sprite, and the form of the
        // value tells colours from numbers.
        const bool isSprite = track.member == "sprite" || track.member.ends_with(".sprite");
        if (isSprite && FieldType::Of<Ref<Sprite>>().Read(&key.sprite, value, context))
            return 0;
        if (isSprite)
            return std::nullopt;
        if (value.IsText()) {
            Color color;
            if (!FieldType::Of<Color>().Read(&color, value, context))
                return std::nullopt;
            key.value = {color.r, color.g, color.b, color.a};
            return 4;
        }
        const List items = value.IsList() ? value.AsList() : List{value};
        if (items.IsEmpty() || items.Count() > key.value.size()) {
            context.Report("Expected one to four numbers");
            return std::nullopt;
        }
        for (size_t i = 0; i < items.Count(); ++i) {
            if (!FieldType::Of<float>().Read(&key.value[i], items[i], context))
                return std::nullopt;
        }
        return int(items.Count());
    }

    static ClipTrack Finished(ClipTrack track) {
        std::vector<ClipTrack::Key> &keys = track.keys;
        // The entries needn't come in the order of time, but KeyAfter's binary search depends on
        // it.
        std::ranges::stable_sort(keys, {}, &ClipTrack::Key::time);
        // The slope is chosen so that no value between two keys leaves their range.
        for (size_t i = 1; i + 1 < keys.size(); ++i) {
            // The first and last keys keep a slope of 0, so smooth movement starts and ends at
            // rest.
            for (size_t n = 0; n < keys[i].value.size(); ++n) {
                const float before = (keys[i].value[n] - keys[i - 1].value[n]) / (keys[i].time - keys[i - 1].time);
                const float after = (keys[i + 1].value[n] - keys[i].value[n]) / (keys[i + 1].time - keys[i].time);
                // This is the harmonic mean, which stays near the gentler side: 1 and 3 give 1.5.
                // At a turning point or beside a level stretch the slope is 0.
                keys[i].slope[n] = before * after > 0 ? 2 / (1 / before + 1 / after) : 0;
            }
        }
        return track;
    }

    ReadContext &context;
    ClipTracks &tracks;
};

class ClipTracksField final : public FieldType {
public:
    ClipTracksField() : FieldType(typeid(ClipTracks)) {}

    Value Get(const void *place) const override { return static_cast<const ClipTracks *>(place)->source; }
    void Set(void *, const Value &) const override { throw InvalidOperationError("Clips come from files only"); }
    bool Read(void *place, const Value &value, ReadContext &context) const override {
        ClipTracks &tracks = *static_cast<ClipTracks *>(place);
        tracks.clear();
        tracks.source = value;
        TrackReader(context, tracks).ReadObjects(value);
        // Faulty entries have been reported by now, and the valid ones are kept.
        return true;
    }
    void Copy(void *to, const void *from, CopyContext &) const override {
        *static_cast<ClipTracks *>(to) = *static_cast<const ClipTracks *>(from);
    }
};

}

}

const FieldType &Foundation::Detail::FieldKind<Hostside::ClipTracks>::Get() {
    static const Hostside::ClipTracksField type;
    return type;
}
