#include "masterdata/goods/F_DBCTowary.h"

#include <QtTest/QTest>

#include "framework/forms/TParentAppForm.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/contractors/D_Kontrahent.h"
#include "masterdata/contractors/F_DBCKontrahent.h"
#include "masterdata/goods/D_Towary.h"
#include "masterdata/persons/D_HR.h"
#include "masterdata/persons/F_DBCHR.h"
#include "support/TTestLogin.h"
#include "support/TTestUser.h"

struct TMain : TParentAppForm
{
    TMain() : TParentAppForm("Main")
    {
        setCentralWidget(ChildHost());
        resize(1300, 800);
    }
};

TEST(TFDBCTowary, Pictures)
{
    TTestLogin login;
    DHR.Create();
    DKontrahent.Create();
    DTowary.Create();
    const QFont font = QApplication::font();
    for (const int scale : {1, 2}) {
        QFont type = font;
        type.setPointSizeF(font.pointSizeF() * scale);
        QApplication::setFont(type);
        TMain main;
        TTestUser::TurnTo(main);
        for (TFormMerge *const list : std::initializer_list<TFormMerge *>{new TFDBCHR, new TFDBCKontrahent, new TFDBCTowary}) {
            main.MergeChild(list);
            list->setWindowTitle(list->objectName());
            list->SetSidePanelVisible(list->GetSysId() == 1000);
            QEventLoop idle;
            QTimer::singleShot(600, &idle, &QEventLoop::quit);
            idle.exec();
            TTestUser::TakePicture(main);
        }
    }
    QApplication::setFont(font);
    DTowary.Destroy();
    DKontrahent.Destroy();
    DHR.Destroy();
}
