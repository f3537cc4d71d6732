#include <gtest/gtest.h>

#include <LinearMath/btVector3.h>
#include <btBulletDynamicsCommon.h>

// The library exists in two precisions whose objects don't fit each other; linking succeeds with the wrong one.
TEST(Libraries, BulletIsOfSinglePrecision) {
    btSphereShape sphere(0.5f);
    btVector3 inertia;
    sphere.calculateLocalInertia(10, inertia);
    EXPECT_FLOAT_EQ(inertia.x(), 1);
    EXPECT_EQ(sizeof(btScalar), sizeof(float));
}
