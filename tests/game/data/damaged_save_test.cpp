#include <gtest/gtest.h>

#include "tests/game/data/test_shop.h"

using namespace heron;

namespace {

// Reads a section as far as it goes. Errors that derive from these are the answer to damage.
template <class Part>
bool Loads(TestShop& shop, Part& part, int section, const Bytes& bytes) {
    try {
        shop.Load(part, section, bytes);
        return true;
    } catch (const std::runtime_error&) {
        return false;
    } catch (const std::logic_error&) {
        return false;
    }
}

template <class Part>
void Damage(Part TestShop::*part, const std::vector<int>& sections, RandomSource& random) {
    TestShop good;
    good.dishes.BeginSave();
    good.dishes.SetMarked(good.dishes.Find(-1), true);
    good.Save(good.dishes, 17);  // gives the dishes their numbers
    const Bytes dishes = good.Save(good.dishes, 27);
    for (const int section : sections) {
        const Bytes saved = good.Save(good.*part, section);
        for (int round = 0; round < 100 && !saved.empty(); round++) {
            Bytes damaged = saved;
            for (int i = random.NextInt(4); i >= 0; i--) {
                damaged[random.NextInt(static_cast<int32_t>(damaged.size()))] =
                    static_cast<uint8_t>(random.NextInt(256));
            }
            TestShop shop;
            shop.Load(shop.dishes, 27, dishes);
            if (Loads(shop, shop.*part, section, damaged)) {
                shop.dishes.FinishLoad();
                shop.dishes.UpdateBest();
                shop.dishes.UpdatePrices();
            }
        }
    }
}

}  // namespace

TEST(DamagedSave, IsRefusedOrPlayedOn) {
    RandomSource random(3);
    Damage(&TestShop::keeper, {2, 5, 7, 11, 12, 13, 20, 24}, random);
    Damage(&TestShop::dishes, {17, 18, 22, 23, 26, 27, 28}, random);
    Damage(&TestShop::accounts, {4}, random);
    Damage(&TestShop::notices, {6}, random);
}
