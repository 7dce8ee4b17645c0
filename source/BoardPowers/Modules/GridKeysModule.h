#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Modules/PowerModule.h"

namespace BoardPowers {

// The cells on which a power will act.
class GridKeysModule final : public PowerModule {
public:
    // Steps through the indices of the cells. Begin fixes their number: cells that are added or removed later don't
    // change it.
    class Iterator {
    public:
        virtual ~Iterator() = default;

        int32_t Current() const { return current; }
        virtual bool IsValid() const { return current >= 0 && current < maxCount; }
        virtual void Begin(int32_t size) {
            current = 0;
            maxCount = size;
        }
        // Moves on to the next cell. Returns false if there is none.
        virtual bool Next() {
            ++current;
            return IsValid();
        }
        virtual void Reset() { current = 0; }

    protected:
        int32_t current = 0;
        int32_t maxCount = 0;
    };
    class ReverseIterator final : public Iterator {
    public:
        bool IsValid() const override { return current >= 0 && maxCount > 0; }
        void Begin(int32_t size) override {
            current = size - 1;
            maxCount = size;
        }
        bool Next() override {
            --current;
            return IsValid();
        }
        void Reset() override { current = maxCount; }
    };

    GridKeysModule(std::string name, bool uniqueGridKeys)
        : PowerModule(std::move(name)), uniqueGridKeys(uniqueGridKeys) {}

    int32_t Count() const { return static_cast<int32_t>(gridKeys.size()); }
    const GridKeys &Keys() const { return gridKeys; }
    // Adds the cell, unless it is empty and that isn't allowed, or it is in the list already and uniqueGridKeys is set.
    // Returns whether it did.
    bool Add(const Vector2Int &gridKey, bool allowEmptyTile);
    // Removes this many cells from the front, or all if the count isn't positive. Returns how many it removed.
    int32_t Consume(int32_t count);
    template <typename Before>
    void Sort(Before before) {
        std::ranges::stable_sort(gridKeys, before);
    }

    // Null if no iteration is running.
    Iterator *ActiveIterator() const { return iterator; }
    // The iterator must exist until the iteration or the power ends.
    void BeginIteration(Iterator &newIterator);
    void EndIteration() { iterator = nullptr; }
    // Returns the cell at this offset from the iteration's current one, or from the first one if no iteration is
    // running. Returns (0, 0) if the list has no such cell.
    Vector2Int GetCurrent(int32_t offset = 0) const;

    void Detach() override { gridKeys.clear(); }

private:
    const bool uniqueGridKeys;
    GridKeys gridKeys;
    Iterator *iterator = nullptr;
};

class GridKeysModuleDefinition final : public PowerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IActionablePower>> Create() override;
    static void Describe(TypeDescription<GridKeysModuleDefinition> type);

    bool uniqueGridKeys = true;
};

}
