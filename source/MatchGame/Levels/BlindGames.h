#pragma once

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

namespace MatchGame {

// Plays games on all cores in the background. Results come in the order in which the games were added, however many
// threads there are.
template <typename Result>
class BlindGames {
public:
    using MayGoOn = std::function<bool()>;
    // Plays a whole game, and asks mayGoOn before each move. Errors must be stored in the result. A game that is played
    // again from the start gets a new result.
    using PlayGame = std::function<void(Result &result, const MayGoOn &mayGoOn)>;

    // With 0 there is a thread for each core.
    explicit BlindGames(int32_t threads = 0) {
        const int32_t count =
            threads > 0 ? threads : std::max(1, static_cast<int32_t>(std::thread::hardware_concurrency()));
        for (int32_t thread = 0; thread < count; ++thread)
            workers.emplace_back([this](const std::stop_token &stop) { Work(stop); });
    }
    // Discards games whose results were not taken.
    ~BlindGames() {
        Clear();
        for (std::jthread &worker : workers)
            worker.request_stop();
        workers.clear();
    }
    BlindGames(const BlindGames &) = delete;
    BlindGames &operator=(const BlindGames &) = delete;

    int32_t ThreadCount() const { return static_cast<int32_t>(workers.size()); }

    // What the game needs must exist until its result is taken or discarded. Its definitions must be prepared (see
    // BlindGame).
    void Add(PlayGame play) {
        const std::lock_guard lock(mutex);
        games.push_back(std::make_shared<Game>(std::move(play)));
        hasChanged.notify_all();
    }

    // Takes the result of the oldest game; null if that isn't over, or there is none.
    std::shared_ptr<Result> TryTake() {
        const std::lock_guard lock(mutex);
        return games.empty() || !games.front()->isOver ? nullptr : TakeFirst();
    }
    // Waits for the result of the oldest game; null if there is no game.
    std::shared_ptr<Result> Take() {
        std::unique_lock lock(mutex);
        if (games.empty())
            return nullptr;
        hasChanged.wait(lock, [this] { return games.front()->isOver; });
        return TakeFirst();
    }
    int32_t Count() const {
        const std::lock_guard lock(mutex);
        return static_cast<int32_t>(games.size());
    }

    // While hold is set, games pause after their next move.
    void Hold(bool hold) {
        const std::lock_guard lock(mutex);
        isHeld = hold;
        hasChanged.notify_all();
    }
    // Call this before changing something that the games use. They stop as soon as their current moves are over, and
    // start again from the beginning with `GoOnAnew`.
    void Interrupt() {
        std::unique_lock lock(mutex);
        isInterrupted = true;
        StopAll(lock);
        for (std::shared_ptr<Game> &game : games) {
            if (game->isStopped)
                game = std::make_shared<Game>(std::move(game->play));
        }
    }
    void GoOnAnew() {
        const std::lock_guard lock(mutex);
        isInterrupted = false;
        hasChanged.notify_all();
    }
    // Stops all games as soon as their current moves are over, and forgets them.
    void Clear() {
        std::unique_lock lock(mutex);
        StopAll(lock);
        games.clear();
    }

private:
    struct Game {
        explicit Game(PlayGame play) : play(std::move(play)) {}

        PlayGame play;
        std::shared_ptr<Result> result = std::make_shared<Result>();
        std::atomic<bool> isStopped = false;
        bool isBegun = false;
        bool isOver = false;
    };

    std::shared_ptr<Result> TakeFirst() {
        std::shared_ptr<Result> result = std::move(games.front()->result);
        games.pop_front();
        return result;
    }

    // Stops all games and waits for them. What they use may end or change afterwards.
    void StopAll(std::unique_lock<std::mutex> &lock) {
        for (const std::shared_ptr<Game> &game : games)
            game->isStopped = !game->isOver;
        hasChanged.notify_all();
        hasChanged.wait(lock, [this] {
            return std::ranges::none_of(games, [](const auto &game) { return game->isBegun && !game->isOver; });
        });
    }

    std::shared_ptr<Game> NextToPlay() {
        const auto next =
            std::ranges::find_if(games, [](const auto &game) { return !game->isBegun && !game->isStopped; });
        return next == games.end() || isHeld || isInterrupted ? nullptr : *next;
    }

    // Each thread takes the next game when it is free, since some games last much longer than others.
    void Work(const std::stop_token &stop) {
        std::unique_lock lock(mutex);
        while (true) {
            std::shared_ptr<Game> game;
            if (!hasChanged.wait(lock, stop, [&] { return (game = NextToPlay()) != nullptr; }))
                return;
            game->isBegun = true;
            lock.unlock();
            game->play(*game->result, [&] { return MayGoOnWith(*game); });
            lock.lock();
            game->isOver = true;
            hasChanged.notify_all();
        }
    }

    bool MayGoOnWith(const Game &game) {
        if (isHeld && !game.isStopped) {
            std::unique_lock lock(mutex);
            hasChanged.wait(lock, [&] { return !isHeld || game.isStopped; });
        }
        return !game.isStopped;
    }

    mutable std::mutex mutex;
    std::condition_variable_any hasChanged;
    std::deque<std::shared_ptr<Game>> games;
    std::atomic<bool> isHeld = false;
    bool isInterrupted = false;
    std::vector<std::jthread> workers;
};

}
