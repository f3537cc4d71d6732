#include "menu/stats_page.h"

namespace game {

void StatsPage::UpdateStatsPage() { Unbuilt("StatsPage::UpdateStatsPage"); }

}
