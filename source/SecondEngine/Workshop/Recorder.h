#pragma once

#include "SecondEngine/Core/BoardState.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

#include <limits>

namespace PuzzleGame {

// Records the player's input tick by tick, and can play it again: the same board then gives the same game. Each kind of
// input has a track, a child of the recorder. Input always goes through its track to the rules, whether or not anybody
// records.
//
// List the recorder ahead of the rules that its tracks call. Reload the board whenever a playback starts.
class Recorder final : public SimulatedComponent, public ITicker {
public:
    class Track;
    template <typename T>
    class TrackOf;
    enum class State : int32_t { Stopped, Recording, Playing };

    // The name of each track and, at the same index, its recorded input as a JSON text.
    struct Model {
        std::vector<std::string> trackNames, tracks;

        static void Describe(TypeDescription<Model> type);
    };
    struct Recording {
        std::string name = "New Recording";
        // The board that the recording begins with.
        Ref<BoardState> boardState;
        Recorder::Model model;

        static void Describe(TypeDescription<Recording> type);
    };

    OrderedEvent<> stopped;

    State CurrentState() const { return currentState; }
    void Record();
    void Stop();
    void Play();
    void Clear();
    void Tick(const PuzzleGame::Tick &tick) override { SetCurrentTick(tick.tickNumber); }
    // Plays the input of this tick. False if nothing was left to play.
    bool SetCurrentTick(int32_t tickNumber);
    void Load(const Model &model);
    Model GetModel() const;

    static void Describe(TypeDescription<Recorder> type);

private:
    std::vector<Ref<Track>> tracks;
    State currentState = State::Stopped;
};

class Recorder::Track : public Component {
public:
    bool HasEvents() const { return !tickNumbers.empty(); }
    int32_t FirstTick() const { return HasEvents() ? tickNumbers.front() : std::numeric_limits<int32_t>::max(); }
    int32_t LastTick() const { return HasEvents() ? tickNumbers.back() : std::numeric_limits<int32_t>::min(); }
    int32_t NextEventIndex() const { return nextEventIndex; }
    // Plays the input of this tick, beginning again if the tick isn't later than the last one. False if nothing was
    // left to play.
    bool SetCurrentTick(int32_t tickNumber);

    virtual std::string ToJSon() const = 0;
    virtual void Load(std::string_view text) = 0;
    virtual void Clear() { tickNumbers.clear(); }

    static void Describe(TypeDescription<Track> type);

protected:
    // Raises the next event of the recording.
    virtual void InvokeEvent() = 0;

    std::vector<int32_t> tickNumbers;
    int32_t currentTick = 0;
    int32_t nextEventIndex = 0;
};

template <typename T>
class Recorder::TrackOf : public Track {
public:
    OrderedEvent<T> onEvent;

    // Raises the event with the player's input, and records it.
    void CaptureEvent(const T &value);

    std::string ToJSon() const override;
    void Load(std::string_view text) override;
    void Clear() override;

protected:
    void InvokeEvent() override { onEvent.Invoke(T(values[size_t(nextEventIndex)])); }

private:
    std::vector<T> values;
};

class Vector3IntTrack final : public Recorder::TrackOf<Vector3Int> {
public:
    static void Describe(TypeDescription<Vector3IntTrack> type);
};
class DualVector2IntTrack final : public Recorder::TrackOf<DualVector2Int> {
public:
    static void Describe(TypeDescription<DualVector2IntTrack> type);
};
class DualVector3IntTrack final : public Recorder::TrackOf<DualVector3Int> {
public:
    static void Describe(TypeDescription<DualVector3IntTrack> type);
};

class RecordingList final : public DataAsset {
public:
    std::vector<Recorder::Recording> members;

    static void Describe(TypeDescription<RecordingList> type);
};

}
