#include "game/screens/spare/progress_counts.h"

#include <algorithm>

#include "framework/core/maths/motion_curve.h"
#include "framework/data/text/text_service.h"
#include "game/screens/menu/menus.h"
#include "game/screens/online/online_data_manager.h"

namespace heron {

void TellCount(const ScreenContext& context, ProgressRecord& progress, int32_t number,
               int32_t count) {
    progress.SetCounter(number, count);
    const int32_t kept = std::min(count, ProgressRecord::MostCounted);
    context.stack.Open(MakeMessage(context, TextService::GetTextInt("Your account: {0}", kept)));
}

int32_t ValueOfCount(int32_t count, CountScale scale) {
    constexpr int32_t Whole = 100;
    return scale == CountScale::Points ? MotionCurve::EaseInt(1000, 3000, Whole, count, 0)
                                       : MotionCurve::EaseInt(100, 300, Whole, count, 0);
}

Bytes MakeEmptyProgress(OnlineService& online) {
    if (!online.HasFlag(OnlineDataManager::EmptyProgressFlag)) {
        online.SetFlag(OnlineDataManager::EmptyProgressFlag);
        online.RaiseRequestLevel(false);
    }
    return {};
}

}  // namespace heron
