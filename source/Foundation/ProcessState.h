#pragma once

#include <atomic>
#include <memory>

namespace Foundation {

// Ends every object that a ProcessWide holds, the youngest first, so that the next use makes a fresh one. Tests,
// the in-app restart and the end of the program call it, with no other thread at work in these objects.
void ResetProcessState();

// The part of ProcessWide that doesn't depend on its type: a link in the list of existing objects.
class ProcessWideSlot {
public:
    ProcessWideSlot(const ProcessWideSlot &) = delete;
    ProcessWideSlot &operator=(const ProcessWideSlot &) = delete;

protected:
    constexpr ProcessWideSlot() = default;
    ~ProcessWideSlot() = default;

    void CreateOnce();

private:
    friend void ResetProcessState();

    virtual bool Exists() const = 0;
    virtual void Create() = 0;
    virtual void Destroy() = 0;

    ProcessWideSlot *createdBefore = nullptr;
};

// The one way to keep state for the whole process: a global that makes its object on first use, from any thread.
//
//     static constinit ProcessWide<LoggerRegistry> loggers;
//     LoggerRegistry &Loggers() { return loggers.Get(); }
//
// It costs nothing before the first use and depends on no order of static initialisation. An object that uses
// others in its constructor is ended before them. References do not outlive a reset.
template <typename T>
class ProcessWide final : ProcessWideSlot {
public:
    using Factory = std::unique_ptr<T> (*)();

    constexpr explicit ProcessWide(Factory factory = [] { return std::make_unique<T>(); }) : factory(factory) {}

    T &Get() {
        if (T *existing = object.load(std::memory_order_acquire))
            return *existing;
        CreateOnce();
        return *object.load(std::memory_order_acquire);
    }

private:
    bool Exists() const override { return object.load(std::memory_order_relaxed) != nullptr; }
    void Create() override { object.store(factory().release(), std::memory_order_release); }
    // The pointer is cleared last, since other objects may still use this one while its destructor runs.
    void Destroy() override {
        std::unique_ptr<T>(object.load(std::memory_order_relaxed)).reset();
        object.store(nullptr, std::memory_order_release);
    }

    Factory factory;
    std::atomic<T *> object = nullptr;
};

}

using namespace Foundation;
