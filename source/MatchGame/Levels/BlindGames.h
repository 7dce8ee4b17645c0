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

// Plays games on all cores, ahead of whoever takes the results. These come in the order of the games, so they are the
// same however many threads there are.
template <typename Result>
class BlindGames {
public:
    using MayGoOn = std::function<bool()>;
    // A whole game, for as long as it may go on, which it asks before each move. A game that begins anew has another
    // result. What goes wrong stands in there.
    using PlayGame = std::function<void(Result &result, const MayGoOn &mayGoOn)>;

    // 0 is a thread for each core.
    explicit BlindGames(int32_t threads = 0) {
        const int32_t count =
            threads > 0 ? threads : std::max(1, static_cast<int32_t>(std::thread::hardware_concurrency()));
        for (int32_t thread = 0; thread < count; ++thread)
            workers.emplace_back([this](const std::stop_token &stop) { Work(stop); });
    }
    // Games that were not taken are thrown away.
    ~BlindGames() {
        Clear();
        for (std::jthread &worker : workers)
            worker.request_stop();
        workers.clear();
    }
    BlindGames(const BlindGames &) = delete;
    BlindGames &operator=(const BlindGames &) = delete;

    int32_t ThreadCount() const { return static_cast<int32_t>(workers.size()); }

    // What the game needs must last until it was taken, or thrown away. Its definitions are ready (see BlindGame).
    void Add(PlayGame play) {
        const std::lock_guard lock(mutex);
        games.push_back(std::make_shared<Game>(std::move(play)));
        hasChanged.notify_all();
    }

    // Of the oldest game; none while it is played, or where there is none.
    std::shared_ptr<Result> TryTake() {
        const std::lock_guard lock(mutex);
        return games.empty() || !games.front()->isOver ? nullptr : TakeFirst();
    }
    // Waits for it.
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

    // While they are held, games stand still after their next move.
    void Hold(bool hold) {
        const std::lock_guard lock(mutex);
        isHeld = hold;
        hasChanged.notify_all();
    }
    // What they are played by is about to change. Those that aren't over stop within a move, and begin anew once
    // `GoOnAnew` is called.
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
    // Ends all games within a move, and forgets them.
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

    // What they need may end or change afterwards.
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

    // A thread that is done takes the next game: some last much longer than others.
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
