#pragma once

#include "MatchGame/Levels/BlindGame.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace LevelEditor {

// Plays games on all cores, ahead of whoever takes the results. These come in the order of the games, so they are the
// same however many threads there are.
class BlindGames {
public:
    // 0 is a thread for each core.
    explicit BlindGames(int32_t threads = 0);
    // Games that were not taken are thrown away.
    ~BlindGames();
    BlindGames(const BlindGames &) = delete;
    BlindGames &operator=(const BlindGames &) = delete;

    int32_t ThreadCount() const { return static_cast<int32_t>(workers.size()); }
    // What the game needs must last until it was taken, or thrown away. Its definitions are ready (see BlindGame).
    void Add(std::shared_ptr<const BlindGameInit> init);
    // Of the oldest game; none while it is played, or where there is none.
    std::shared_ptr<SoakGameStats> TryTake();
    // Waits for it.
    std::shared_ptr<SoakGameStats> Take();
    int32_t Count() const;
    // While they are held, games stand still after their next move.
    void Hold(bool isHeld);
    // What they are played by is about to change. Those that aren't over stop within a move, and begin anew once
    // `GoOnAnew` is called.
    void Interrupt();
    void GoOnAnew();
    // Ends all games within a move, and forgets them.
    void Clear();

private:
    struct Game {
        std::shared_ptr<const BlindGameInit> init;
        std::shared_ptr<SoakGameStats> stats = std::make_shared<SoakGameStats>();
        std::atomic<bool> isStopped = false;
        bool isBegun = false;
        bool isOver = false;
    };

    void Work(const std::stop_token &stop);
    void Play(Game &game);
    void StopAll(std::unique_lock<std::mutex> &lock);
    std::shared_ptr<Game> NextToPlay();
    std::shared_ptr<SoakGameStats> TakeFirst();

    mutable std::mutex mutex;
    std::condition_variable_any hasChanged;
    std::deque<std::shared_ptr<Game>> games;
    std::atomic<bool> isHeld = false;
    bool isInterrupted = false;
    std::vector<std::jthread> workers;
};

}
