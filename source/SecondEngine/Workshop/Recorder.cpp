/*
 * Records events together with the tick at which they came and raises them again at the same
 * ticks. The recorder keeps the state and passes its calls on to its tracks; a track holds its
 * events as two lists, one of ticks and one of values, that belong together by index. Recording
 * starts by clearing the tracks, and playing starts by setting them to tick 0. A model holds one
 * JSON text per track, which finds its track again by name.
 */
#include "SecondEngine/Workshop/Recorder.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void Recorder::Describe(TypeDescription<Recorder> type) {
    type.Base<SimulatedComponent>().Fields<&Recorder::tracks, &Recorder::stopped>().Mark(
        Handlers<&Recorder::Record, &Recorder::Stop, &Recorder::Play, &Recorder::Clear>());
}
DESCRIBED_TYPE(Recorder, "PuzzleGame.Recorder")
void Recorder::Model::Describe(TypeDescription<Model> type) { type.Fields<&Model::trackNames, &Model::tracks>(); }
void Recorder::Recording::Describe(TypeDescription<Recording> type) {
    type.Fields<&Recording::name, &Recording::boardState, &Recording::model>();
}
void RecordingList::Describe(TypeDescription<RecordingList> type) {
    type.Base<DataAsset>().Fields<&RecordingList::members>();
}
DESCRIBED_TYPE(RecordingList, "PuzzleGame.RecordingList")
void Recorder::Track::Describe(TypeDescription<Track> type) { type.Base<Component>().Abstract(); }
DESCRIBED_TYPE(Recorder::Track, "PuzzleGame.Recorder.Track")
void Vector3IntTrack::Describe(TypeDescription<Vector3IntTrack> type) {
    type.Base<Recorder::Track>().Fields<&Vector3IntTrack::onEvent>().Mark(Handlers<&Vector3IntTrack::CaptureEvent>());
}
DESCRIBED_TYPE(Vector3IntTrack, "PuzzleGame.Vector3IntTrack")
void DualVector2IntTrack::Describe(TypeDescription<DualVector2IntTrack> type) {
    type.Base<Recorder::Track>().Fields<&DualVector2IntTrack::onEvent>().Mark(
        Handlers<&DualVector2IntTrack::CaptureEvent>());
}
DESCRIBED_TYPE(DualVector2IntTrack, "PuzzleGame.DualVector2IntTrack")
void DualVector3IntTrack::Describe(TypeDescription<DualVector3IntTrack> type) {
    type.Base<Recorder::Track>().Fields<&DualVector3IntTrack::onEvent>().Mark(
        Handlers<&DualVector3IntTrack::CaptureEvent>());
}
DESCRIBED_TYPE(DualVector3IntTrack, "PuzzleGame.DualVector3IntTrack")

// --- The recorder ---

void Recorder::Record() {
    Clear();
    currentState = State::Recording;
}

void Recorder::Stop() {
    // The state changes before the event, so a handler that calls Stop again raises nothing more.
    if (std::exchange(currentState, State::Stopped) != State::Stopped)
        stopped.Invoke();
}

void Recorder::Play() {
    // Rewinds the tracks and raises the events of tick 0 at once, before the state changes.
    SetCurrentTick(0);
    currentState = State::Playing;
}

void Recorder::Clear() {
    for (const Ref<Track> &track : tracks)
        track->Clear();
}

bool Recorder::SetCurrentTick(int32_t tickNumber) {
    bool hasMore = false;
    // Unlike ||, this operator evaluates its right side even when hasMore is already true, so no
    // track misses the tick.
    for (const Ref<Track> &track : tracks)
        hasMore |= track->SetCurrentTick(tickNumber);
    return hasMore;
}

Recorder::Model Recorder::GetModel() const {
    Model model;
    for (const Ref<Track> &track : tracks) {
        model.trackNames.push_back(track->Name());
        model.tracks.push_back(track->ToJSon());
    }
    return model;
}

// Matches tracks by the names of child objects, not by order; names without such a child are
// skipped. Tracks that the model doesn't name keep their events.
void Recorder::Load(const Model &model) {
    Stop();
    for (size_t i = 0; i < std::min(model.tracks.size(), model.trackNames.size()); ++i) {
        Transform *const child = GetTransform()->Find(model.trackNames[i]);
        if (Track *track = child ? child->Host()->GetComponent<Track>() : nullptr)
            track->Load(model.tracks[i]);
    }
}

// --- Tracks ---

bool Recorder::Track::SetCurrentTick(int32_t tickNumber) {
    // Going back or repeating a tick starts again at the first event.
    if (currentTick >= tickNumber)
        nextEventIndex = 0;
    currentTick = tickNumber;
    const int32_t count = int32_t(tickNumbers.size());
    // Read before the loop, so the tick that raises the last event still gives true: events at
    // ticks 0 and 2 give true for 0, 1 and 2, and false for 3.
    const bool hadMore = nextEventIndex < count;
    // The index waits at the next event and passes it only at exactly its tick, so ticks must be
    // set one by one.
    for (; nextEventIndex < count && tickNumbers[size_t(nextEventIndex)] == tickNumber; ++nextEventIndex)
        InvokeEvent();
    return hadMore;
}

// Coordinates by their names, as other programs read them.
static Value ToValue(const Vector2Int &cell) { return Dictionary{{"x", cell.x}, {"y", cell.y}}; }
static Value ToValue(const Vector3Int &cell) { return Dictionary{{"x", cell.x}, {"y", cell.y}, {"z", cell.z}}; }
template <typename Pair>
static Value ToValue(const Pair &pair) {
    return Dictionary{{"vector0", ToValue(pair.vector0)}, {"vector1", ToValue(pair.vector1)}};
}
static void FromValue(const Value &value, Vector2Int &cell) {
    const Dictionary places = value.AsDictionary();
    cell = {Convert<int32_t>(places["x"]), Convert<int32_t>(places["y"])};
}
static void FromValue(const Value &value, Vector3Int &cell) {
    const Dictionary places = value.AsDictionary();
    cell = {Convert<int32_t>(places["x"]), Convert<int32_t>(places["y"]), Convert<int32_t>(places["z"])};
}
template <typename Pair>
static void FromValue(const Value &value, Pair &pair) {
    const Dictionary vectors = value.AsDictionary();
    FromValue(vectors["vector0"], pair.vector0);
    FromValue(vectors["vector1"], pair.vector1);
}

template <typename T>
void Recorder::TrackOf<T>::CaptureEvent(const T &value) {
    // Copied first, so that a handler can't change what is recorded through the reference. The
    // value is kept whatever the recorder's state is.
    const T kept = value;
    onEvent.Invoke(kept);
    tickNumbers.push_back(currentTick);
    values.push_back(kept);
}

// An event at tick 7 with the cell (1, 2, 0) becomes a 7 in one list and the three named
// coordinates at the same index of the other.
template <typename T>
std::string Recorder::TrackOf<T>::ToJSon() const {
    const List ticks, list;
    for (size_t i = 0; i < values.size(); ++i) {
        ticks.Add(tickNumbers[i]);
        list.Add(ToValue(values[i]));
    }
    return Json::Stringify(Dictionary{{"tickNumbers", ticks}, {"values", list}});
}

template <typename T>
void Recorder::TrackOf<T>::Load(std::string_view text) {
    const Dictionary track = Json::Parse(text).AsDictionary();
    const List ticks = track["tickNumbers"].AsList(), list = track["values"].AsList();
    // Checked before clearing, so a text with unequal lists leaves the old events in place.
    if (ticks.Count() != list.Count())
        throw FormatError("A track needs as many values as ticks");
    Clear();
    for (int32_t i = 0; i < int32_t(ticks.Count()); ++i) {
        T value;
        FromValue(list[i], value);
        tickNumbers.push_back(Convert<int32_t>(ticks[i]));
        values.push_back(value);
    }
}

template <typename T>
void Recorder::TrackOf<T>::Clear() {
    Track::Clear();
    values.clear();
}

// The members of the template are defined in this file, so each further type of value needs its
// own line here.
template class Recorder::TrackOf<Vector3Int>;
template class Recorder::TrackOf<DualVector2Int>;
template class Recorder::TrackOf<DualVector3Int>;

}
