/*
 * Plays queued games on worker threads and hands back their stats in the order in which the games
 * were added. A worker picks the first game that has not begun, plays it without the lock and
 * marks it as over; Take and TryTake remove the front game once it is over. A mutex guards the
 * queue, and one condition variable tells workers and callers alike of changes. After Interrupt no
 * game begins until GoOnAnew is called.
 */
#include "MatchGame/Levels/BlindGames.h"

#include "Foundation/Errors.h"

namespace LevelEditor {

BlindGames::BlindGames(int32_t threads) {
    const int32_t count =
        threads > 0 ? threads : std::max(1, static_cast<int32_t>(std::thread::hardware_concurrency()));
    for (int32_t thread = 0; thread < count; ++thread)
        workers.emplace_back([this](const std::stop_token &stop) { Work(stop); });
}

BlindGames::~BlindGames() {
    Clear();
    // Asks all threads to stop before the first one is joined, so that they end side by side.
    for (std::jthread &worker : workers)
        worker.request_stop();
    workers.clear();
}

void BlindGames::Add(std::shared_ptr<const BlindGameInit> init) {
    auto game = std::make_shared<Game>();
    game->init = std::move(init);
    const std::lock_guard lock(mutex);
    games.push_back(std::move(game));
    hasChanged.notify_all();
}

std::shared_ptr<SoakGameStats> BlindGames::TakeFirst() {
    std::shared_ptr<SoakGameStats> stats = std::move(games.front()->stats);
    games.pop_front();
    return stats;
}

std::shared_ptr<SoakGameStats> BlindGames::TryTake() {
    const std::lock_guard lock(mutex);
    return games.empty() || !games.front()->isOver ? nullptr : TakeFirst();
}

std::shared_ptr<SoakGameStats> BlindGames::Take() {
    std::unique_lock lock(mutex);
    if (games.empty())
        return nullptr;
    hasChanged.wait(lock, [this] { return games.front()->isOver; });
    return TakeFirst();
}

int32_t BlindGames::Count() const {
    const std::lock_guard lock(mutex);
    return static_cast<int32_t>(games.size());
}

void BlindGames::Hold(bool hold) {
    const std::lock_guard lock(mutex);
    isHeld = hold;
    hasChanged.notify_all();
}

// What they need may end or change afterwards.
void BlindGames::StopAll(std::unique_lock<std::mutex> &lock) {
    // A finished game isn't marked, so Interrupt leaves its stats in the queue. A game that has
    // not begun is marked too, but has no thread to wait for.
    for (const std::shared_ptr<Game> &game : games)
        game->isStopped = !game->isOver;
    hasChanged.notify_all();
    hasChanged.wait(lock, [this] {
        return std::ranges::none_of(games, [](const auto &game) { return game->isBegun && !game->isOver; });
    });
}

void BlindGames::Clear() {
    std::unique_lock lock(mutex);
    StopAll(lock);
    games.clear();
}

void BlindGames::Interrupt() {
    std::unique_lock lock(mutex);
    isInterrupted = true;
    StopAll(lock);
    for (std::shared_ptr<Game> &game : games) {
        if (!game->isStopped)
            continue;
        // The new game takes the same place in the queue, so the order of results stays as it was.
        const auto stopped = std::exchange(game, std::make_shared<Game>());
        game->init = stopped->init;
    }
}

void BlindGames::GoOnAnew() {
    const std::lock_guard lock(mutex);
    isInterrupted = false;
    hasChanged.notify_all();
}

std::shared_ptr<BlindGames::Game> BlindGames::NextToPlay() {
    const auto next = std::ranges::find_if(games, [](const auto &game) { return !game->isBegun && !game->isStopped; });
    return next == games.end() || isHeld || isInterrupted ? nullptr : *next;
}

void BlindGames::Work(const std::stop_token &stop) {
    std::unique_lock lock(mutex);
    while (true) {
        std::shared_ptr<Game> game;
        if (!hasChanged.wait(lock, stop, [&] { return (game = NextToPlay()) != nullptr; }))
            return;
        game->isBegun = true;
        // Playing takes long, and mayGoOn may lock the mutex itself, so it must not be held here.
        lock.unlock();
        Play(*game);
        lock.lock();
        game->isOver = true;
        hasChanged.notify_all();
    }
}

void BlindGames::Play(Game &game) {
    const auto mayGoOn = [&] {
        if (isHeld && !game.isStopped) {
            std::unique_lock lock(mutex);
            // A stop must end this wait too, or StopAll would wait for ever for a held game.
            hasChanged.wait(lock, [&] { return !isHeld || game.isStopped; });
        }
        return !game.isStopped;
    };
    BlindGame::Play(*game.init, *game.stats, mayGoOn);
}

}
