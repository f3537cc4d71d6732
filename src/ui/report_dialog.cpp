#include "ui/report_dialog.h"

namespace game {

void ReportDialog::ReportResponseReceived(int) { Unbuilt("ReportDialog::ReportResponseReceived"); }

}
