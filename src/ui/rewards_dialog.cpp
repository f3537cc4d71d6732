#include "ui/rewards_dialog.h"

namespace game {

void RewardsDialog::Show() { Unbuilt("RewardsDialog::Show"); }

void RewardsDialog::Hide() { Unbuilt("RewardsDialog::Hide"); }

void RewardsDialog::ShowRewardedVideo() { Unbuilt("RewardsDialog::ShowRewardedVideo"); }

}
