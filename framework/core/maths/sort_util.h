#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <span>
#include <utility>
#include <vector>

#include "framework/core/maths/math_util.h"

namespace heron {

// Sorts whatever has a size and elements by index; pass a span to sort a part of a list. `less`
// tells whether its first argument comes before its second. Where equal elements end up depends on
// the steps of the sort and shows on the screen, so these steps are fixed here and not left to the
// standard library.
class SortUtil {
  public:
    // Exchanges the elements at two indexes. Given to a sort, it takes the place of its own
    // exchange, so that further lists can be kept in step; it must exchange those of the sorted
    // list too.
    using SwapCallback = std::function<void(size_t, size_t)>;

    template <class List, class Less = std::less<>>
    static void QuickSort(List&& list, Less less = {}, const SwapCallback& swap = {}) {
        std::vector<std::pair<ptrdiff_t, ptrdiff_t>> pending{{0, Size(list) - 1}};
        while (!pending.empty()) {
            const auto [first, last] = pending.back();
            pending.pop_back();
            const ptrdiff_t pivot = FindPivot(list, less, first, last);
            if (pivot < 0) {
                continue;
            }
            const ptrdiff_t middle = Partition(list, less, swap, first, last, pivot);
            pending.emplace_back(middle, last);
            pending.emplace_back(first, middle - 1);
        }
    }

    // Slow for long lists, but equal elements keep their order.
    template <class List, class Less = std::less<>>
    static void BubbleSort(List&& list, Less less = {}, const SwapCallback& swap = {}) {
        const ptrdiff_t last = Size(list) - 1;
        for (ptrdiff_t first = 0; first < last; first++) {
            for (ptrdiff_t i = last; i > first; i--) {
                if (less(At(list, i), At(list, i - 1))) {
                    Exchange(list, swap, i - 1, i);
                }
            }
        }
    }

    // The first of the numbers that lie farthest from 0, or nearest to it; -1 without any.
    static ptrdiff_t IndexOfLargestAbs(std::span<const int32_t> numbers) {
        return IndexOfBest(numbers, std::greater<>());
    }
    static ptrdiff_t IndexOfSmallestAbs(std::span<const int32_t> numbers) {
        return IndexOfBest(numbers, std::less<>());
    }

    // Sorts rows by one of their columns.
    template <class Rows>
    static void SortRowsByColumn(Rows& rows, size_t column, bool ascending) {
        QuickSort(rows,
                  [column](const auto& a, const auto& b) { return a.at(column) < b.at(column); });
        if (!ascending) {
            std::reverse(rows.begin(), rows.end());
        }
    }

  private:
    template <class Wins>
    static ptrdiff_t IndexOfBest(std::span<const int32_t> numbers, Wins wins) {
        ptrdiff_t best = -1;
        for (size_t i = 0; i < numbers.size(); i++) {
            if (best < 0 || wins(MathUtil::Abs(numbers[i]),
                                 MathUtil::Abs(numbers[static_cast<size_t>(best)]))) {
                best = static_cast<ptrdiff_t>(i);
            }
        }
        return best;
    }

    template <class List>
    static ptrdiff_t Size(const List& list) {
        return static_cast<ptrdiff_t>(list.size());
    }

    template <class List>
    static auto& At(List& list, ptrdiff_t index) {
        return list[static_cast<size_t>(index)];
    }

    template <class List>
    static void Exchange(List& list, const SwapCallback& swap, ptrdiff_t i, ptrdiff_t k) {
        if (swap) {
            swap(static_cast<size_t>(i), static_cast<size_t>(k));
        } else {
            std::swap(At(list, i), At(list, k));
        }
    }

    // The greater of the first two different elements, or -1 when all are equal. So both sides of
    // the partition have elements.
    template <class List, class Less>
    static ptrdiff_t FindPivot(List& list, const Less& less, ptrdiff_t first, ptrdiff_t last) {
        for (ptrdiff_t i = first + 1; i <= last; i++) {
            if (less(At(list, first), At(list, i))) {
                return i;
            }
            if (less(At(list, i), At(list, first))) {
                return first;
            }
        }
        return -1;
    }

    // Brings what is less than the pivot to the front; returns where the rest begins.
    template <class List, class Less>
    static ptrdiff_t Partition(List& list, const Less& less, const SwapCallback& swap,
                               ptrdiff_t first, ptrdiff_t last, ptrdiff_t pivotIndex) {
        const auto pivot = At(list, pivotIndex);  // a copy: the element itself will move
        ptrdiff_t i = first;
        ptrdiff_t k = last;
        while (true) {
            while (i <= last && less(At(list, i), pivot)) {
                i++;
            }
            while (k >= first && !less(At(list, k), pivot)) {
                k--;
            }
            if (k < i) {
                return i;
            }
            Exchange(list, swap, i, k);
            i++;
            k--;
        }
    }
};

}  // namespace heron
